-- What a phone learns with a clock that is ahead counts as learned now, in all of its times: else the learner could not have
-- the word learned anew until then. Its next review stays at a midnight of the phone, where all reviews begin, and is only
-- brought nearer by whole days when it would come more than a day late: taken back by hours, it would be due at once.
create or replace function private.keep_one_status() returns trigger language plpgsql set search_path = '' as $$
declare
  other public.user_word_learning_status := old;
  days_to_review integer := ceil(extract(epoch from new.next_review_at - now()) / 86400);
begin
  if new.updated_at > now() + interval '1 hour' then
    new.next_review_at :=
      new.next_review_at - make_interval(days => greatest(0, days_to_review - new.interval_days - 1));
    new.first_learned_at := least(new.first_learned_at, now());
    new.last_studied_at := least(new.last_studied_at, now());
    new.updated_at := now();
  end if;
  if tg_op = 'INSERT' then
    delete from public.user_word_learning_status
    where user_id = new.user_id and word = new.word and id <> new.id returning * into other;
  end if;
  if other.updated_at > new.updated_at then
    other.id := new.id;
    new := other;
  end if;
  new.synced_at := now();
  return new;
end $$;

-- Phones may have been offline for weeks, and some have a wrong clock. What they tell must neither undo newer progress nor
-- lie in the future, where it would stand in the way of all that is learned until then. An hour ahead does no harm.

create function private.correct_time_of_answer() returns trigger language plpgsql set search_path = '' as $$
begin
  if new.learning_at > now() + interval '1 hour' then new.learning_at := now(); end if;
  return new;
end $$;
create trigger correct_time before insert on public.user_word_learning_log
  for each row execute function private.correct_time_of_answer();

-- When the row came here. By it a phone asks for what is new since the last time.
alter table public.user_word_learning_status add synced_at timestamptz not null default now();
create index on public.user_word_learning_status (user_id, synced_at);

-- One row remains for each word, under the id that came last and with the progress that is newer.
create or replace function private.keep_one_status() returns trigger language plpgsql set search_path = '' as $$
declare
  other public.user_word_learning_status := old;
begin
  if new.updated_at > now() + interval '1 hour' then
    new.next_review_at := new.next_review_at - (new.updated_at - now());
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
create trigger keep_newer_status before update on public.user_word_learning_status
  for each row execute function private.keep_one_status();

-- What is to be learned anew is newer than what the phone told, even when its clock is ahead.
create or replace function private.start_words_anew(words text[]) returns integer
language plpgsql set search_path = '' as $$
declare
  done integer;
begin
  update public.user_word_learning_status set
    learning_status = 'unseen', familiarity_level = 0, correct_count = 0, consecutive_correct = 0, easiness_factor = 2.5,
    interval_days = 0, repetition_count = 0, next_review_at = null,
    updated_at = greatest(now(), updated_at + interval '1 millisecond')
  where user_id = auth.uid() and word = any(words);
  get diagnostics done = row_count;
  return done;
end $$;

-- What learners know of words, and each answer that they gave.
--
-- Phones may have been offline for weeks, and some have a wrong clock. What they tell must neither undo newer progress nor
-- lie in the future, where it would stand in the way of all that is learned until then. An hour ahead does no harm.

create table public.user_word_learning_status (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  word text not null,
  learning_status text not null default 'unseen' check (learning_status in ('unseen', 'reviewing', 'done', 'familiar')),
  familiarity_level integer not null default 0,
  correct_count integer not null default 0,
  total_attempts integer not null default 0,
  consecutive_correct integer not null default 0,
  easiness_factor double precision not null default 2.5,
  interval_days integer not null default 0,
  repetition_count integer not null default 0,
  first_learned_at timestamptz,
  last_studied_at timestamptz,
  next_review_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  -- When the row came here. By it a phone asks for what is new since the last time.
  synced_at timestamptz not null default now(),
  primary key (user_id, id),
  unique (user_id, word)
);
create index on public.user_word_learning_status (user_id, synced_at);
call private.give_to_learners('public.user_word_learning_status');

-- Two phones that were offline may both have begun the same word. One row remains, under the id that came last and with the
-- progress that is newer, so neither phone is refused and nothing learned is lost.
--
-- What a phone learns with a clock that is ahead counts as learned now, in all of its times: else the learner could not have
-- the word learned anew until then. Its next review stays at a midnight of the phone, where all reviews begin, and is only
-- brought nearer by whole days when it would come more than a day late: taken back by hours, it would be due at once.
create function private.keep_one_status() returns trigger language plpgsql set search_path = '' as $$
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
create trigger keep_one_status before insert or update on public.user_word_learning_status
  for each row execute function private.keep_one_status();

create table public.user_word_learning_log (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  word text not null,
  learning_result integer not null,
  learning_type integer not null,
  response_time_ms integer,
  status_before text not null,
  status_after text not null,
  learning_at timestamptz not null default now(),
  -- Without a reference: what was learned stays when its book goes.
  user_glossary_book_id uuid,
  primary key (user_id, id)
);
create index on public.user_word_learning_log (user_id, learning_at);
call private.give_to_learners('public.user_word_learning_log');

create function private.correct_time_of_answer() returns trigger language plpgsql set search_path = '' as $$
begin
  if new.learning_at > now() + interval '1 hour' then new.learning_at := now(); end if;
  return new;
end $$;
create trigger correct_time before insert on public.user_word_learning_log
  for each row execute function private.correct_time_of_answer();

-- A learner may have several phones, some of them offline for days. Each works out what its answers make of a word from the
-- progress that it knows. When there is newer progress by now, nothing is written: the phone is told of it, and works out
-- anew what its answers make of that. So no phone undoes what another one has learned, and no answer counts twice.
create function public.keep_word_answers(p_statuses jsonb, p_answers jsonb) returns jsonb
language plpgsql set search_path = '' as $$
declare
  known uuid[];
  is_kept boolean;
begin
  perform pg_advisory_xact_lock(hashtextextended(auth.uid()::text, 0)); -- one phone after the other
  known := array(
    select log.id from jsonb_to_recordset(p_answers) as answer(id uuid)
    join public.user_word_learning_log as log on log.user_id = auth.uid() and log.id = answer.id
  );
  is_kept := known = '{}' and not exists (
    select from jsonb_to_recordset(p_statuses) as new(word text, based_on timestamptz)
    left join public.user_word_learning_status as old on old.user_id = auth.uid() and old.word = new.word
    where old.updated_at is distinct from new.based_on
  );
  if is_kept then
    delete from public.user_word_learning_status
    where user_id = auth.uid() and word in (select value ->> 'word' from jsonb_array_elements(p_statuses));
    insert into public.user_word_learning_status
      select * from jsonb_populate_recordset(null::public.user_word_learning_status, p_statuses);
    insert into public.user_word_learning_log
      select * from jsonb_populate_recordset(null::public.user_word_learning_log, p_answers) order by learning_at;
  end if;
  return jsonb_build_object('is_kept', is_kept, 'known_answers', known, 'statuses', (
    select coalesce(jsonb_agg(status), '[]') from public.user_word_learning_status as status
    where user_id = auth.uid() and word in (select value ->> 'word' from jsonb_array_elements(p_statuses))
  ));
end $$;
revoke execute on function public.keep_word_answers from public, anon;
grant execute on function public.keep_word_answers to authenticated;

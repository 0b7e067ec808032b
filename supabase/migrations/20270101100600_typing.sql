create table public.typing_practice_records (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  user_glossary_book_id uuid,
  word text not null,
  input_time_ms integer not null,
  error_count integer not null default 0,
  -- Both as the whole run stood when the word was complete.
  wpm double precision not null,
  accuracy double precision not null,
  practiced_at timestamptz not null,
  created_at timestamptz not null default now(),
  primary key (user_id, id)
);
create index on public.typing_practice_records (user_id, practiced_at);
call private.give_to_learners('public.typing_practice_records', 'select, insert');

create table public.typing_daily_statistics (
  user_id uuid not null references auth.users on delete cascade,
  -- The learner's own day, wherever that was.
  practice_date date not null,
  words_practiced integer not null,
  total_errors integer not null,
  avg_wpm double precision,
  avg_accuracy double precision,
  primary key (user_id, practice_date)
);
call private.give_to_learners('public.typing_daily_statistics', 'select');

create table public.typing_word_mistakes (
  user_id uuid not null references auth.users on delete cascade,
  word text not null,
  total_practices integer not null,
  total_errors integer not null,
  last_user_glossary_book_id uuid,
  last_practiced_at timestamptz not null,
  primary key (user_id, word)
);
call private.give_to_learners('public.typing_word_mistakes', 'select, delete');

-- Both tables follow from the records. It runs with its owner's rights, as learners only read them.
create function private.count_typing_records() returns trigger language plpgsql security definer set search_path = '' as $$
begin
  -- Added to what stands there: a day stays what it was when the learner travels on.
  insert into public.typing_daily_statistics as known
  select user_id, private.day_of(practiced_at), count(*), sum(error_count), avg(wpm), avg(accuracy)
  from added group by 1, 2
  on conflict (user_id, practice_date) do update set
    words_practiced = known.words_practiced + excluded.words_practiced,
    total_errors = known.total_errors + excluded.total_errors,
    avg_wpm = (known.avg_wpm * known.words_practiced + excluded.avg_wpm * excluded.words_practiced)
      / (known.words_practiced + excluded.words_practiced),
    avg_accuracy = (known.avg_accuracy * known.words_practiced + excluded.avg_accuracy * excluded.words_practiced)
      / (known.words_practiced + excluded.words_practiced);

  -- A mistake that the learner has deleted begins anew.
  insert into public.typing_word_mistakes as known
  select user_id, word, count(*), sum(error_count),
    (array_agg(user_glossary_book_id order by practiced_at desc))[1], max(practiced_at)
  from added group by user_id, word
  on conflict (user_id, word) do update set
    total_practices = known.total_practices + excluded.total_practices,
    total_errors = known.total_errors + excluded.total_errors,
    last_user_glossary_book_id = case when excluded.last_practiced_at >= known.last_practiced_at
      then excluded.last_user_glossary_book_id else known.last_user_glossary_book_id end,
    last_practiced_at = greatest(known.last_practiced_at, excluded.last_practiced_at);
  return null;
end $$;
create trigger count_typing_records after insert on public.typing_practice_records
  referencing new table as added for each statement execute function private.count_typing_records();

create table public.user_word_learning_status (
  id uuid primary key default gen_random_uuid(),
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
  unique (user_id, word)
);
call private.give_to_learners('public.user_word_learning_status');

create table public.user_word_learning_log (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  word text not null,
  learning_result integer not null,
  learning_type integer not null,
  response_time_ms integer,
  status_before text not null,
  status_after text not null,
  learning_at timestamptz not null default now(),
  -- Without a reference: what was learned stays when its book goes.
  user_glossary_book_id uuid
);
create index on public.user_word_learning_log (user_id, learning_at);
call private.give_to_learners('public.user_word_learning_log');

-- One row for each learning session. Only procedures write here.
create table public.user_word_learning_completion_log (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  user_glossary_book_id uuid,
  status text not null default 'IN_PROGRESS' check (status in ('IN_PROGRESS', 'DONE')),
  start_time timestamptz not null default now(),
  end_time timestamptz,
  -- In milliseconds.
  learning_duration integer not null default 0,
  -- The JSON text of a list: word, type ("learn" or "review"), errors.
  content text not null default '[]',
  created_at timestamptz not null default now()
);
create index on public.user_word_learning_completion_log (user_id, created_at);
call private.give_to_learners('public.user_word_learning_completion_log', 'select');

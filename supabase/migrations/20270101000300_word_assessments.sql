-- Only procedures write to these two.
create table public.word_assessment_sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  user_glossary_book_id uuid,
  source_completion_log_id uuid references public.user_word_learning_completion_log on delete set null,
  assessment_date date not null default (now() at time zone 'UTC')::date,
  mode text not null default 'app' check (mode in ('app', 'paper')),
  status text not null default 'in_progress' check (status in ('in_progress', 'completed')),
  started_at timestamptz not null default now(),
  completed_at timestamptz,
  unique (user_id, source_completion_log_id, mode)
);
call private.give_to_learners('public.word_assessment_sessions', 'select');

create table public.word_assessment_items (
  id uuid primary key,
  session_id uuid not null references public.word_assessment_sessions on delete cascade,
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  word text not null,
  original_learning_status text not null,
  original_status_updated_at timestamptz,
  result text not null default 'pending' check (result in ('pending', 'passed', 'failed')),
  hint_used boolean not null default false,
  error_count integer not null default 0,
  response_time_ms integer,
  assessed_at timestamptz,
  relearn_applied_at timestamptz,
  unique (session_id, word)
);
create index on public.word_assessment_items (user_id);
call private.give_to_learners('public.word_assessment_items', 'select');

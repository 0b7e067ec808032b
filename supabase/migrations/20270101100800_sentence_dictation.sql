create table public.sentence_dictation_records (
  id uuid not null default gen_random_uuid(),
  -- Made by the device, so that a record sent twice counts once.
  client_record_id text not null,
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  sentence_id text not null,
  article_id text,
  collection_id text,
  session_id text,
  started_at timestamptz not null,
  completed_at timestamptz not null,
  duration_ms integer not null,
  total_words integer not null,
  correct_words integer not null,
  mistake_words_count integer not null default 0,
  accuracy double precision not null,
  is_finished boolean not null default true,
  device_id text,
  sentence_snapshot_version text,
  created_at timestamptz not null default now(),
  synced_at timestamptz not null default now(),
  primary key (user_id, id),
  unique (user_id, client_record_id)
);
call private.give_to_learners('public.sentence_dictation_records', 'select, insert');

create table public.sentence_dictation_word_mistakes (
  id uuid not null default gen_random_uuid(),
  record_id uuid not null,
  client_record_id text not null,
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  sentence_id text not null,
  word text not null,
  expected_word text not null,
  user_input text,
  position integer not null,
  mistake_type text not null default 'wrong',
  primary key (user_id, id),
  unique (user_id, record_id, position, word),
  foreign key (user_id, record_id) references public.sentence_dictation_records on delete cascade
);
call private.give_to_learners('public.sentence_dictation_word_mistakes', 'select, insert');

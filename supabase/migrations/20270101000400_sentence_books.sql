create table public.user_sentence_books (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  name text not null,
  description text,
  cover_url text,
  is_default boolean not null default false,
  sentence_count integer,
  status text not null default 'NORMAL',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index on public.user_sentence_books (user_id);
call private.give_to_learners('public.user_sentence_books');

create table public.user_sentence_book_sentences (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  user_sentence_book_id uuid not null references public.user_sentence_books on delete cascade,
  sentence text not null,
  translation text,
  audio_url text,
  source_type text,
  source_id text,
  source_position text,
  source_title text,
  notes text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index on public.user_sentence_book_sentences (user_id);
create index on public.user_sentence_book_sentences (user_sentence_book_id);
call private.give_to_learners('public.user_sentence_book_sentences');

create table public.user_glossary_books (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  name text,
  description text,
  cover_url text,
  -- A book of the catalogue, or an id that only this book has.
  glossary_book_id text not null,
  is_default boolean not null default false,
  word_count integer,
  status text not null default 'NORMAL',
  type text not null check (type in ('system', 'user')),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  primary key (user_id, id),
  unique (user_id, glossary_book_id)
);
call private.give_to_learners('public.user_glossary_books');

create table public.user_glossary_book_words (
  id uuid not null default gen_random_uuid(),
  user_glossary_book_id uuid not null,
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  word text not null,
  created_at timestamptz not null default now(),
  primary key (user_id, id),
  unique (user_id, user_glossary_book_id, word),
  foreign key (user_id, user_glossary_book_id) references public.user_glossary_books on delete cascade
);
call private.give_to_learners('public.user_glossary_book_words');

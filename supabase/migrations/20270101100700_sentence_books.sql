create table public.user_sentence_books (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  name text not null,
  description text,
  cover_url text,
  is_default boolean not null default false,
  sentence_count integer,
  status text not null default 'NORMAL',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  primary key (user_id, id)
);
call private.give_to_learners('public.user_sentence_books');

create table public.user_sentence_book_sentences (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  user_sentence_book_id uuid not null,
  sentence text not null,
  translation text,
  audio_url text,
  source_type text,
  source_id text,
  source_position text,
  source_title text,
  notes text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  primary key (user_id, id),
  foreign key (user_id, user_sentence_book_id) references public.user_sentence_books on delete cascade
);
create index on public.user_sentence_book_sentences (user_id, user_sentence_book_id);
call private.give_to_learners('public.user_sentence_book_sentences');

-- How many sentences a book holds is counted here, whatever an app says.
create function private.count_sentences() returns trigger language plpgsql set search_path = '' as $$
begin
  new.sentence_count := (
    select count(*) from public.user_sentence_book_sentences
    where user_id = new.user_id and user_sentence_book_id = new.id
  );
  return new;
end $$;
create trigger count_sentences before insert or update on public.user_sentence_books
  for each row execute function private.count_sentences();

create function private.recount_sentences() returns trigger language plpgsql set search_path = '' as $$
begin
  update public.user_sentence_books set sentence_count = null
  where (user_id, id) in (select user_id, user_sentence_book_id from changed);
  return null;
end $$;
create trigger recount_after_insert after insert on public.user_sentence_book_sentences
  referencing new table as changed for each statement execute function private.recount_sentences();
create trigger recount_after_delete after delete on public.user_sentence_book_sentences
  referencing old table as changed for each statement execute function private.recount_sentences();
-- A sentence moves from one book to another.
create trigger recount_old_books after update on public.user_sentence_book_sentences
  referencing old table as changed for each statement execute function private.recount_sentences();
create trigger recount_new_books after update on public.user_sentence_book_sentences
  referencing new table as changed for each statement execute function private.recount_sentences();

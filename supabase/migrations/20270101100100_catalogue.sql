-- The published word books, the same for everybody. Each row is for learners of one dictionary language or for "all".
create table public.glossary_book_categories (
  id integer primary key,
  name text not null,
  lang text not null,
  parent_id integer references public.glossary_book_categories,
  sort integer
);

create table public.glossary_books (
  id text primary key,
  lang text not null,
  name text not null,
  description text,
  cover_url text,
  word_count integer not null,
  -- Where the list of words lies.
  file_path text,
  category_id integer not null references public.glossary_book_categories,
  sort integer,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

-- The answers among which a learner chooses.
create table public.glossary_word_options (
  id text primary key,
  word text not null,
  lang text not null,
  -- A list: word, definition, correct.
  options jsonb not null,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (word, lang)
);

create procedure private.give_to_everybody(name text) language plpgsql as $$
begin
  execute format('alter table public.%I enable row level security', name);
  execute format('create policy "everybody reads" on public.%I for select to anon, authenticated using (true)', name);
  execute format('grant select on public.%I to anon, authenticated', name);
  execute format('grant all on public.%I to service_role', name);
end $$;
call private.give_to_everybody('glossary_book_categories');
call private.give_to_everybody('glossary_books');
call private.give_to_everybody('glossary_word_options');

create view public.view_glossary_book_categories with (security_invoker = true) as
  select id, name, lang, parent_id, sort from public.glossary_book_categories;
create view public.view_glossary_book_list with (security_invoker = true) as
  select id, lang, name, description, cover_url, word_count, file_path, created_at, updated_at, category_id, sort
  from public.glossary_books;
create view public.view_glossary_word_options with (security_invoker = true) as
  select id, word, lang, options, created_at, updated_at from public.glossary_word_options;
grant select on public.view_glossary_book_categories, public.view_glossary_book_list,
  public.view_glossary_word_options to anon, authenticated;

-- Articles in an order, under a name: the learners' groups and libraries. Those that come with the server have no row.
create table api.shelf_items (
  id uuid primary key default gen_random_uuid(),
  -- "group" or "library".
  kind text not null,
  account_id uuid not null references api.accounts on delete cascade,
  added_at timestamptz not null,
  updated_at timestamptz not null,
  name text not null,
  -- Articles of others and published ones are among them.
  article_ids uuid[] not null default '{}',
  description text,
  cover_image text,
  -- The long text that all of it is made of.
  document jsonb,
  -- Its owner has deleted it, but others collect it.
  is_closed boolean not null default false
);
create index on api.shelf_items (account_id);

-- What is in the learners' lists, the own ones and those that they collect.
create table api.shelf_places (
  account_id uuid not null references api.accounts on delete cascade,
  item_id uuid not null,
  kind text not null,
  place integer not null,
  primary key (account_id, item_id)
);
create index on api.shelf_places (item_id);

-- The pieces of a long text that aren't articles yet.
create table api.library_pieces (
  item_id uuid not null references api.shelf_items on delete cascade,
  place integer not null,
  content text not null,
  primary key (item_id, place)
);

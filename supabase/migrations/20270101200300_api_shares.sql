-- Articles and libraries that their owners let others see.
create table api.shares (
  id text primary key,
  account_id uuid not null references api.accounts on delete cascade,
  article_id uuid references api.articles on delete cascade,
  library_id uuid references api.shelf_items on delete cascade,
  -- Days, counted from "since", for which it can be opened; 0 for ever.
  expired integer not null,
  since timestamptz not null,
  is_forward boolean not null,
  password text,
  check (num_nonnulls(article_id, library_id) = 1)
);
create index on api.shares (account_id);
create index on api.shares (article_id);
create index on api.shares (library_id);

create table api.opened_shares (
  account_id uuid not null references api.accounts on delete cascade,
  share_id text not null references api.shares on delete cascade,
  primary key (account_id, share_id)
);
create index on api.opened_shares (share_id);

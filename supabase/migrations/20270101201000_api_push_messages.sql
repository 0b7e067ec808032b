-- How phones are reached on which the app is closed.
create table api.push_phones (
  token text primary key,
  account_id uuid not null references api.accounts on delete cascade,
  -- As the browser gave it.
  subscription jsonb not null
);
create index on api.push_phones (account_id);

-- One row for all servers: the keys by which the makers of the browsers know them, and the newest message that has been sent.
create table api.push_state (
  is_only boolean primary key default true check (is_only),
  public_key text not null,
  private_key text not null,
  last_id bigint
);

-- By which learners invite others. An account that has taken over another one has the codes of both.
create table api.invitation_codes (
  code text primary key,
  account_id uuid not null references api.accounts on delete cascade,
  made_at timestamptz not null default clock_timestamp()
);
create index on api.invitation_codes (account_id);

-- Who came by a code: each account once.
create table api.guests (
  account_id uuid primary key references api.accounts on delete cascade,
  -- Null once that one's account is deleted.
  host_id uuid references api.accounts on delete set null
);
create index on api.guests (host_id);

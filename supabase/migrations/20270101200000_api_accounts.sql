-- What the API server keeps. The hosted project's services don't offer this schema, and learners have no right to it.
create schema api;
revoke all on schema api from public;

create table api.accounts (
  id uuid primary key default gen_random_uuid(),
  -- Empty for the account that a device got by itself.
  username text not null default '',
  email text unique,
  avatar_url text,
  vocabulary_level text,
  learning_goal text,
  -- Who it is in "auth.users"; known since its first session there.
  supabase_user_id uuid,
  created_at timestamptz not null default now()
);
create unique index on api.accounts (lower(username)) where username <> '';
create index on api.accounts (supabase_user_id);
create index on api.accounts (created_at);

-- Accounts that have become another one: phones on which they were open have something to take along.
create table api.former_accounts (
  id uuid primary key,
  account_id uuid not null references api.accounts on delete cascade
);
create index on api.former_accounts (account_id);

-- Of what opens an account only digests are kept: who reads a backup gets in nowhere.
create table api.devices (
  digest text primary key,
  account_id uuid not null references api.accounts on delete cascade
);
create index on api.devices (account_id);

create table api.sessions (
  -- Of the token.
  digest text primary key,
  account_id uuid not null references api.accounts on delete cascade,
  used_on date not null
);
create index on api.sessions (account_id);
create index on api.sessions (used_on);

create table api.passwords (
  account_id uuid primary key references api.accounts on delete cascade,
  sealed text not null
);

create table api.passkeys (
  id text primary key,
  account_id uuid not null references api.accounts on delete cascade,
  public_key text not null,
  transports text[] not null,
  -- What kind of device made it.
  display_name text not null,
  counter bigint not null,
  created_at timestamptz not null,
  last_used_at timestamptz
);
create index on api.passkeys (account_id);

-- Each serves once: to add a passkey to an account or, without one, to sign in.
create table api.passkey_challenges (
  challenge text primary key,
  account_id uuid references api.accounts on delete cascade,
  valid_until timestamptz not null
);
create index on api.passkey_challenges (valid_until);

-- They prove an e-mail address.
create table api.email_codes (
  email text primary key,
  code text not null,
  valid_until timestamptz not null
);
create index on api.email_codes (valid_until);

-- How often somebody has tried what can be guessed, or asked for what costs.
create table api.tries (
  key text primary key,
  count integer not null,
  ends_at timestamptz not null
);
create index on api.tries (ends_at);

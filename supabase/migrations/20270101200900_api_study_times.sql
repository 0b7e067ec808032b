-- How long learners studied what. The app may report a session twice.
create table api.study_sessions (
  account_id uuid not null references api.accounts on delete cascade,
  session_id text not null,
  -- Of the learner's own clock, such as "2027-01-31".
  day text collate "C" not null,
  resource_type text not null,
  resource_id text not null,
  activity_type text not null,
  duration_ms double precision not null,
  added_at timestamptz not null default clock_timestamp(),
  primary key (account_id, session_id)
);
create index on api.study_sessions (account_id, day);

-- How much learners have set themselves, from that day on.
create table api.study_goals (
  account_id uuid not null references api.accounts on delete cascade,
  day text collate "C" not null,
  minutes double precision not null,
  primary key (account_id, day)
);

-- The goal that each device has told last, by the digest of its id.
create table api.told_study_goals (
  account_id uuid not null references api.accounts on delete cascade,
  device text not null,
  minutes double precision not null,
  primary key (account_id, device)
);

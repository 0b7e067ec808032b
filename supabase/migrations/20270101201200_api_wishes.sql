-- What somebody has just wished to hear, by the name of its sound: the server that is asked for it may be another one.
create table api.wishes (
  name text primary key,
  wish jsonb not null,
  wished_at timestamptz not null default now()
);
create index on api.wishes (wished_at);

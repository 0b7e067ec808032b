-- The server that answers a question, and until when it has to say that it still does. Who adds one begins at once.
alter table api.chat_messages
  add column worker uuid,
  add column leased_until timestamptz not null default now() + interval '15 seconds',
  add column tries integer not null default 1;
create index on api.chat_messages (leased_until) where is_open;

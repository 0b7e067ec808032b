-- What learners and their partners have said to each other.
create table api.chat_messages (
  id uuid primary key,
  account_id uuid not null references api.accounts on delete cascade,
  -- In the order of the conversation. A message that changes stays in its place.
  position bigint generated always as identity,
  -- The one who isn't the learner.
  partner text not null,
  -- Empty for a dialogue without topics.
  topic text not null,
  -- By which the app knows what its learner said; empty for all else.
  client_id text not null,
  is_own boolean not null,
  message_type text not null,
  content jsonb,
  sent_at timestamptz not null,
  message_status text not null,
  -- The question that a reply answers, by its client id.
  stream_request_id text,
  -- A question that nobody has answered yet.
  is_open boolean not null,
  -- What was understood of a voice message.
  heard text,
  -- The server that answers the question, and until when it has to say that it still does. Who adds one begins at once.
  worker uuid,
  leased_until timestamptz not null default now() + interval '15 seconds',
  tries integer not null default 1
);
create index on api.chat_messages (account_id, partner, topic, position);
create unique index on api.chat_messages (account_id, client_id) where client_id <> '';
create index on api.chat_messages (account_id, partner) where is_open;
create index on api.chat_messages (leased_until) where is_open;

-- What learners have chosen for a partner, and what that one remembers of the talks.
create table api.chat_partners (
  account_id uuid not null references api.accounts on delete cascade,
  partner text not null,
  chosen jsonb not null,
  primary key (account_id, partner)
);

-- What learners bring or wish for. The articles that come with the server have no row: who keeps or hears one names its id.
create table api.articles (
  id uuid primary key default gen_random_uuid(),
  account_id uuid not null references api.accounts on delete cascade,
  added_at timestamptz not null,
  updated_at timestamptz not null,
  -- When it was last made, or failed to be.
  made_at timestamptz,
  -- "DELETED" is what is left of one for those who keep it.
  status text not null,
  failure text,
  title text not null,
  title_zh text,
  vocabulary_level text,
  voice text not null,
  source jsonb not null,
  "from" text,
  from_id text,
  from_extra jsonb,
  picture text,
  revision integer not null default 0,
  duration double precision
);
create index on api.articles (account_id, added_at);
create index on api.articles (made_at);

-- They are long, and lists don't need them.
create table api.article_texts (
  article_id uuid primary key references api.articles on delete cascade,
  content text not null,
  subtitles text not null
);

create table api.kept_articles (
  account_id uuid not null references api.accounts on delete cascade,
  article_id uuid not null,
  -- Null once it has left the learner's list: so what a new learner finds there is given once.
  kept_at timestamptz,
  primary key (account_id, article_id)
);
create index on api.kept_articles (article_id);

-- Each time that somebody has heard an article to the end. The app may report one twice.
create table api.article_plays (
  account_id uuid not null references api.accounts on delete cascade,
  session_id text not null,
  article_id uuid not null,
  primary key (account_id, session_id)
);
create index on api.article_plays (account_id, article_id);

-- The articles that are to be made.
create table api.article_jobs (
  article_id uuid primary key references api.articles on delete cascade,
  asked_at timestamptz not null default clock_timestamp(),
  -- Who asked: what it costs is counted for them.
  network text not null,
  is_named boolean not null,
  -- The server that makes it, and until when it has to say that it still does.
  worker uuid,
  leased_until timestamptz not null default '-infinity',
  tries integer not null default 0
);
create index on api.article_jobs (worker);

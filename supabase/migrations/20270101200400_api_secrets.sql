-- What all API servers have to know, and nobody else. The first one makes it.
create table api.secrets (
  name text primary key,
  value text not null
);

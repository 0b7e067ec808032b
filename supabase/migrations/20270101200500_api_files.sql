-- The files that the API server keeps. What is in them lies on its disk or in the project's storage, under an id that no other
-- file ever had: so nothing that is removed there can be meant for a newer one.
create table api.files (
  -- Like a path: "uploads/…".
  name text collate "C" primary key,
  id uuid not null unique,
  size bigint not null,
  stored_at timestamptz not null default now(),
  -- To what it belongs. It goes with it.
  account_id uuid references api.accounts on delete cascade,
  article_id uuid references api.articles on delete cascade,
  -- Until when somebody has to want it.
  expires_at timestamptz
);
create index on api.files (account_id);
create index on api.files (article_id);
create index on api.files (expires_at);

-- What may still lie there and is no file any more, or not yet: a server may end at any moment.
create table api.stray_files (
  id uuid primary key,
  remove_at timestamptz not null
);
create index on api.stray_files (remove_at);

create function api.leave_stray_file() returns trigger language plpgsql as $$
begin
  if old.id is distinct from new.id then
    insert into api.stray_files values (old.id, now());
  end if;
  return null;
end $$;
create trigger leave_stray_file after update or delete on api.files
  for each row execute function api.leave_stray_file();

-- The learners who have sent an upload. It goes with the last of them.
create table api.upload_owners (
  name text collate "C" not null references api.files on delete cascade,
  account_id uuid not null references api.accounts on delete cascade,
  primary key (name, account_id)
);
create index on api.upload_owners (account_id);

create function api.remove_unowned_uploads() returns trigger language plpgsql as $$
begin
  -- Others may come or go at the same moment. In one order, so that no two of them wait for each other.
  perform from api.files where name in (select name from gone) order by name for update;
  delete from api.files where name in (select name from gone)
    and not exists (select from api.upload_owners as owner where owner.name = files.name);
  return null;
end $$;
create trigger remove_unowned_uploads after delete on api.upload_owners referencing old table as gone
  for each statement execute function api.remove_unowned_uploads();

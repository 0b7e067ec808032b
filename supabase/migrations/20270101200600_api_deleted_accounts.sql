-- For a month, the accounts that are gone: what else each server has of them, on its own disk, follows.
create table api.deleted_accounts (
  id uuid primary key,
  deleted_at timestamptz not null default now()
);

create function api.note_deleted_account() returns trigger language plpgsql as $$
begin
  insert into api.deleted_accounts values (old.id);
  return null;
end $$;
create trigger note_deleted_account after delete on api.accounts
  for each row execute function api.note_deleted_account();

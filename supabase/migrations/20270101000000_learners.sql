-- What every table of learners' data has in common.
create schema private;
revoke all on schema private from public;

-- Gives a table with a column "user_id" to its learners: each sees and changes only the own rows.
create procedure private.give_to_learners(name regclass, rights text default 'select, insert, update, delete')
language plpgsql as $$
begin
  execute format('alter table %s enable row level security', name);
  execute format(
    'create policy "own rows" on %s for all to authenticated
       using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()))', name);
  execute format('grant %s on %s to authenticated', rights, name);
  execute format('grant all on %s to service_role', name);
end $$;

-- What all tables of learners' data have in common.
create schema private;
revoke all on schema private from public;
grant usage on schema private to authenticated, service_role;

-- A hosted project gives everybody all rights to each new table and view. What learners only read has no other protection.
alter default privileges in schema public revoke all on tables from anon, authenticated;

-- Gives a table with a column "user_id" to its learners: each sees and changes only the own rows. Where learners write, the
-- primary key begins with "user_id", and so does each reference to it: whoever knows the id of another's row can neither hang
-- an own row on it nor take its place.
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

-- The app tells its time zone with every request: a day of learning is one by the learner's own clock.
create function private.learner_zone() returns text language plpgsql stable set search_path = '' as $$
declare
  zone text;
begin
  zone := current_setting('request.headers', true)::json ->> 'timezone';
  perform now() at time zone zone;
  return coalesce(zone, 'UTC');
exception when others then
  return 'UTC';
end $$;

-- By the learner's own calendar.
create function private.day_of(moment timestamptz) returns date language sql stable set search_path = '' as $$
  select (moment at time zone private.learner_zone())::date
$$;

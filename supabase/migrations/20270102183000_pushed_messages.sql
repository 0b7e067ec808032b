-- Whether phones on which the app is closed were told of a message. Each message says so itself: one with a lower id than
-- others may come after them, when its transaction took longer.
alter table public.system_notifications add column is_pushed boolean not null default true; -- what is there is no news
alter table public.system_notifications alter column is_pushed set default false;
create index on public.system_notifications (id) where not is_pushed;

-- For the API servers, of which one gets each message.
create function public.take_new_notifications() returns setof public.system_notifications
language sql set search_path = '' as $$
  update public.system_notifications set is_pushed = true
  where id in (
    select id from public.system_notifications where not is_pushed order by id limit 100 for update skip locked
  )
  returning *
$$;
revoke execute on function public.take_new_notifications from public, anon, authenticated;
grant execute on function public.take_new_notifications to service_role;

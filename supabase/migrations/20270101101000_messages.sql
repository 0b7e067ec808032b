-- Messages to one learner or, without a "user_id", to everybody. Whoever writes a row here sends it: open apps hear of it at
-- once, the others when they are opened.
create table public.system_notifications (
  id bigint generated always as identity primary key,
  user_id uuid references auth.users on delete cascade,
  title text not null,
  content text,
  type text not null default 'system',
  -- 0 normal, 1 raised, 2 urgent
  priority integer not null default 0,
  metadata jsonb,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index on public.system_notifications (user_id, id);

-- Nobody begins with the news of years.
create function private.joined_at() returns timestamptz language sql stable security definer set search_path = '' as
  $$ select created_at from auth.users where id = auth.uid() $$;
revoke execute on function private.joined_at from public, anon;
grant execute on function private.joined_at to authenticated;

alter table public.system_notifications enable row level security;
create policy "own messages and those to everybody" on public.system_notifications for select to authenticated
  using (user_id = (select auth.uid()) or (user_id is null and created_at >= (select private.joined_at())));
grant select on public.system_notifications to authenticated;
grant all on public.system_notifications to service_role;
alter publication supabase_realtime add table public.system_notifications;

-- What each learner has read: a message to everybody is read by each for himself.
create table public.system_notification_reads (
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  notification_id bigint not null references public.system_notifications on delete cascade,
  read_at timestamptz not null default now(),
  primary key (user_id, notification_id)
);
call private.give_to_learners('public.system_notification_reads', 'select, insert');

create view public.my_notifications with (security_invoker = true) as
  select *, exists (
    select from public.system_notification_reads
    where notification_id = system_notifications.id and user_id = auth.uid()
  ) as is_read
  from public.system_notifications;
grant select on public.my_notifications to authenticated;

create function public.count_unread_notifications() returns integer language sql stable set search_path = '' as
  $$ select count(*)::integer from public.my_notifications where not is_read $$;

-- One message or, without an id, all of them. False when there is no such message.
create function public.read_notifications(p_id bigint default null) returns boolean
language plpgsql set search_path = '' as $$
begin
  if p_id is not null and not exists (select from public.system_notifications where id = p_id) then return false; end if;
  insert into public.system_notification_reads (notification_id)
  select id from public.system_notifications where p_id is null or id = p_id
  on conflict do nothing;
  return true;
end $$;
revoke execute on function public.count_unread_notifications, public.read_notifications from public, anon;
grant execute on function public.count_unread_notifications, public.read_notifications to authenticated;

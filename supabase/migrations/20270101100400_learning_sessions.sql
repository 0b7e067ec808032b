-- A session is what a learner does of a word book on one day, until it is finished; then another one may follow. The first
-- answer opens it. Only procedures write here.
create table public.user_word_learning_completion_log (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  user_glossary_book_id uuid,
  status text not null default 'IN_PROGRESS' check (status in ('IN_PROGRESS', 'DONE')),
  start_time timestamptz not null default now(),
  -- The learner's own day on which it began. It counts for that one, also when it ends past midnight or the learner travels on.
  day date not null,
  end_time timestamptz,
  -- In milliseconds.
  learning_duration integer not null default 0,
  -- The JSON text of a list: word, type ("learn" or "review"), errors.
  content text not null default '[]',
  created_at timestamptz not null default now()
);
create index on public.user_word_learning_completion_log (user_id, created_at);
call private.give_to_learners('public.user_word_learning_completion_log', 'select');

create function private.set_day_of_session() returns trigger language plpgsql set search_path = '' as $$
begin
  new.day := coalesce(new.day, private.day_of(new.start_time));
  return new;
end $$;
create trigger set_day before insert on public.user_word_learning_completion_log
  for each row execute function private.set_day_of_session();

-- Every answer belongs to the session of its book that had begun last.
create function private.session_at(book uuid, moment timestamptz)
returns setof public.user_word_learning_completion_log language sql stable set search_path = '' as $$
  select * from public.user_word_learning_completion_log
  where user_id = auth.uid() and user_glossary_book_id is not distinct from book and start_time <= moment
  order by start_time desc limit 1
$$;

-- Answers may come late, from a phone that was offline: they belong to the day on which they were given. Who learns across
-- midnight stays in the session. What has no response time is no answer, but a word that is to be learned anew.
--
-- A finished day stays finished, whatever another phone still answers of it: more words come only on request. The time that
-- those answers took belongs to the session that is over.
create function private.open_session_at_answer() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  current public.user_word_learning_completion_log;
  later public.user_word_learning_completion_log;
  is_late boolean;
begin
  if new.user_id is distinct from auth.uid() or new.response_time_ms is null then return null; end if;
  select * into current from private.session_at(new.user_glossary_book_id, new.learning_at);
  if current.status = 'IN_PROGRESS' and (
    current.day = private.day_of(new.learning_at) or exists (
      select from public.user_word_learning_log
      where user_id = new.user_id and user_glossary_book_id is not distinct from new.user_glossary_book_id
        and id <> new.id and learning_at between new.learning_at - interval '10 minutes' and new.learning_at
    )
  ) then return null; end if;
  is_late := coalesce(current.status = 'DONE' and new.learning_at <= current.end_time, false);

  if not is_late then
    -- Another phone may have opened the day's session later than this answer was given.
    select * into later from public.user_word_learning_completion_log
    where user_id = new.user_id and user_glossary_book_id is not distinct from new.user_glossary_book_id
      and start_time > new.learning_at
    order by start_time limit 1;
    if later.day = private.day_of(new.learning_at) then
      update public.user_word_learning_completion_log set
        start_time = new.learning_at,
        learning_duration = learning_duration + case status when 'DONE' then new.response_time_ms else 0 end
      where id = later.id;
      return null;
    end if;
  end if;

  if is_late or (current.status = 'DONE' and current.day = private.day_of(new.learning_at)) then
    update public.user_word_learning_completion_log
    set learning_duration = learning_duration + new.response_time_ms where id = current.id;
    return null;
  end if;
  insert into public.user_word_learning_completion_log (user_id, user_glossary_book_id, start_time, created_at)
  values (new.user_id, new.user_glossary_book_id, new.learning_at, new.learning_at);
  return null;
end $$;
create trigger open_session_at_answer after insert on public.user_word_learning_log
  for each row execute function private.open_session_at_answer();

create function public.start_new_learning_session(book_id text default null)
returns setof public.user_word_learning_completion_log
language plpgsql security definer set search_path = '' as $$
declare
  recent public.user_word_learning_completion_log;
  start timestamptz;
begin
  if auth.uid() is null then return; end if;
  select * into recent from private.session_at(book_id::uuid, 'infinity');
  if recent.status = 'IN_PROGRESS' and recent.day = private.day_of(now()) then
    return next recent;
    return;
  end if;
  -- The phone's clock, by which the last session ended, may be ahead.
  start := greatest(now(), recent.end_time + interval '1 millisecond');
  return query insert into public.user_word_learning_completion_log (user_id, user_glossary_book_id, start_time, created_at)
    values (auth.uid(), book_id::uuid, start, start) returning *;
end $$;

create function private.answers_of(session public.user_word_learning_completion_log)
returns setof public.user_word_learning_log language sql stable set search_path = '' as $$
  select * from public.user_word_learning_log
  where user_id = auth.uid() and user_glossary_book_id is not distinct from session.user_glossary_book_id
    and response_time_ms is not null and learning_at >= session.start_time
    and learning_at < coalesce(
      (select min(start_time) from public.user_word_learning_completion_log
       where user_id = auth.uid() and user_glossary_book_id is not distinct from session.user_glossary_book_id
         and start_time > session.start_time),
      'infinity')
$$;

-- Closes the book's last session or, for a day that is reported late, the one of the moment at which it was finished. It ends
-- with its last answer and lasts as long as the learner needed for the answers. The list of words is worked out here.
create function public.finish_current_learning_session(
  book_id text default null, words_list jsonb default null, finished_at timestamptz default 'infinity'
) returns setof public.user_word_learning_completion_log
language plpgsql security definer set search_path = '' as $$
declare
  current public.user_word_learning_completion_log;
begin
  select * into current from private.session_at(book_id::uuid, finished_at);
  -- Who finishes an evening past midnight, and goes on at once with the new day, opens a session for that one. In a tunnel
  -- nobody knew of it until now.
  if current.status = 'IN_PROGRESS' then
    insert into public.user_word_learning_completion_log (user_id, user_glossary_book_id, start_time, created_at)
    select auth.uid(), current.user_glossary_book_id, min(learning_at), min(learning_at) from private.answers_of(current)
    where learning_at > finished_at and private.day_of(learning_at) > current.day having count(*) > 0;
  end if;
  return query
    with answers as materialized (select * from private.answers_of(current)),
    words as (
      select word, case learning_type when 1 then 'learn' else 'review' end as type,
        count(*) filter (where learning_result = 1) as errors, min(learning_at) as first_at
      from answers group by word, learning_type
    )
    update public.user_word_learning_completion_log as log set
      status = 'DONE',
      end_time = coalesce((select max(learning_at) from answers), now()),
      learning_duration = coalesce((select sum(response_time_ms) from answers), 0),
      content = coalesce(
        (select json_agg(json_build_object('word', word, 'type', type, 'errors', errors) order by first_at) from words),
        '[]')::text
    where log.id = current.id and log.status = 'IN_PROGRESS' returning log.*;
end $$;

-- As if the learner had never learned these words; answers how many there are. That is newer than what the phone told, even
-- when its clock is ahead.
create function private.start_words_anew(words text[]) returns integer language plpgsql set search_path = '' as $$
declare
  done integer;
begin
  update public.user_word_learning_status set
    learning_status = 'unseen', familiarity_level = 0, correct_count = 0, consecutive_correct = 0, easiness_factor = 2.5,
    interval_days = 0, repetition_count = 0, next_review_at = null,
    updated_at = greatest(now(), updated_at + interval '1 millisecond')
  where user_id = auth.uid() and word = any(words);
  get diagnostics done = row_count;
  return done;
end $$;

-- A reset whose answer got lost is asked for again under the same id, and then only answered.
create table private.progress_resets (
  operation_id uuid primary key,
  user_id uuid not null references auth.users on delete cascade,
  words integer not null
);

create function public.reset_current_glossary_book_progress(
  p_user_glossary_book_id text, p_words text[], p_from_statuses text[], p_operation_id text
) returns integer language plpgsql security definer set search_path = '' as $$
declare
  done integer;
begin
  if auth.uid() is null then return null; end if;
  select words into done from private.progress_resets
  where operation_id = p_operation_id::uuid and user_id = auth.uid();
  if found then return done; end if;
  done := private.start_words_anew(array(
    select word from public.user_word_learning_status
    where user_id = auth.uid() and word = any(p_words) and learning_status = any(p_from_statuses)
      and learning_status <> 'unseen'
  ));
  insert into private.progress_resets values (p_operation_id::uuid, auth.uid(), done);
  return done;
end $$;

grant execute on function public.start_new_learning_session, public.finish_current_learning_session,
  public.reset_current_glossary_book_progress to authenticated;
revoke execute on function public.start_new_learning_session, public.finish_current_learning_session,
  public.reset_current_glossary_book_progress from public, anon;

-- How long and on which days a learner has learned. Whoever leaves a day's words unfinished has learned all the same: from
-- the next day on, that time belongs to the total. The phone adds that of today.
create view public.view_user_learning_summary with (security_invoker = true) as
with
  today as materialized (select private.day_of(now()) as day),
  sessions as (
    select learning_duration, end_time, day from public.user_word_learning_completion_log
    where user_id = auth.uid() and status = 'DONE'
  ),
  checkins as (
    -- Days without a gap between them share the same "run".
    select day, day + (row_number() over (order by day desc))::integer as run from (select distinct day from sessions) as _
  ),
  unfinished as (
    -- Each session asks for its own answers by the index. A join compares every session with all answers of many years.
    select coalesce(sum((
      select sum(response_time_ms) from public.user_word_learning_log
      where user_id = auth.uid() and user_glossary_book_id is not distinct from session.user_glossary_book_id
        and learning_at >= start_time and learning_at < next_start_time
    )), 0)::bigint as duration
    from (
      select day, status, user_glossary_book_id, start_time,
        lead(start_time, 1, 'infinity') over (partition by user_glossary_book_id order by start_time) as next_start_time
      from public.user_word_learning_completion_log where user_id = auth.uid()
    ) as session, today
    where status <> 'DONE' and session.day < today.day
  ),
  statuses as (
    select count(*) filter (where learning_status in ('done', 'familiar')) as mastered, max(updated_at) as updated_at
    from public.user_word_learning_status where user_id = auth.uid()
  )
select
  auth.uid() as user_id,
  (((select coalesce(sum(learning_duration), 0) from sessions) + unfinished.duration) / 1000)::integer
    as total_learning_seconds,
  (select coalesce(sum(learning_duration), 0) / 1000 from sessions where day = today.day)::integer
    as today_learning_seconds,
  (select count(distinct day) from public.user_word_learning_completion_log
    where user_id = auth.uid())::integer as total_learning_days,
  statuses.mastered::integer as mastered_words_count,
  (select count(*) from checkins
    where run = (select max(day) + 1 from checkins where day >= today.day - 1))::integer as consecutive_checkin_days,
  (select count(*) from checkins)::integer as total_checkin_days,
  (select max(day) from checkins)::text as last_checkin_date,
  -- The JSON text of a list of days.
  (select json_agg(day order by day) from checkins)::text as checkin_calendar,
  coalesce(greatest(statuses.updated_at, (select max(end_time) from sessions)), now()) as updated_at
from today, statuses, unfinished
where auth.uid() is not null;
grant select on public.view_user_learning_summary to authenticated;

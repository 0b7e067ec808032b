-- Whoever leaves a day's words unfinished has learned all the same: from the next day on, that time belongs to the total. The
-- phone adds that of today.
create or replace view public.view_user_learning_summary with (security_invoker = true) as
with
  today as materialized (select private.learner_zone() as zone, (now() at time zone private.learner_zone())::date as day),
  sessions as (
    select learning_duration, end_time, (end_time at time zone zone)::date as day
    from public.user_word_learning_completion_log, today
    where user_id = auth.uid() and status = 'DONE' and end_time is not null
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
        and learning_at >= start_time and learning_at < least(next_start_time, day::timestamp at time zone zone)
    )), 0)::bigint as duration
    from (
      select status, user_glossary_book_id, start_time,
        lead(start_time, 1, 'infinity') over (partition by user_glossary_book_id order by start_time) as next_start_time
      from public.user_word_learning_completion_log where user_id = auth.uid()
    ) as session, today
    where status <> 'DONE'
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
  (select count(distinct (learning_at at time zone zone)::date) from public.user_word_learning_log
    where user_id = auth.uid())::integer as total_learning_days,
  statuses.mastered::integer as mastered_words_count,
  (select count(*) from checkins
    where run = (select max(day) + 1 from checkins where day >= today.day - 1))::integer as consecutive_checkin_days,
  (select count(*) from checkins)::integer as total_checkin_days,
  (select max(day) from checkins)::text as last_checkin_date,
  -- The JSON text of a list of moments, which the app puts into days itself.
  (select json_agg(end_time order by end_time) from sessions)::text as checkin_calendar,
  coalesce(greatest(statuses.updated_at, (select max(end_time) from sessions)), now()) as updated_at
from today, statuses, unfinished
where auth.uid() is not null;

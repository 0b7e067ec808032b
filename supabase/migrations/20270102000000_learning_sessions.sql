-- A session is what a learner does of a word book on one day, until it is finished; then another one may follow. The first
-- answer opens it.

-- Every answer belongs to the session of its book that had begun last.
create function private.session_at(book uuid, moment timestamptz)
returns setof public.user_word_learning_completion_log language sql stable set search_path = '' as $$
  select * from public.user_word_learning_completion_log
  where user_id = auth.uid() and user_glossary_book_id is not distinct from book and start_time <= moment
  order by start_time desc limit 1
$$;

-- By the learner's own calendar.
create function private.is_same_day(one timestamptz, other timestamptz)
returns boolean language sql stable set search_path = '' as $$
  select (one at time zone private.learner_zone())::date = (other at time zone private.learner_zone())::date
$$;

-- Answers may come late, from a phone that was offline: they belong to the day on which they were given. Who learns across
-- midnight stays in the session. What has no response time is no answer, but a word that is to be learned anew.
create function private.open_session_at_answer() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  current public.user_word_learning_completion_log;
  later public.user_word_learning_completion_log;
begin
  if new.user_id is distinct from auth.uid() or new.response_time_ms is null then return null; end if;
  select * into current from private.session_at(new.user_glossary_book_id, new.learning_at);
  if current.status = 'DONE' and new.learning_at <= current.end_time then return null; end if;
  if current.status = 'IN_PROGRESS' and (
    private.is_same_day(current.start_time, new.learning_at) or exists (
      select from public.user_word_learning_log
      where user_id = new.user_id and user_glossary_book_id is not distinct from new.user_glossary_book_id
        and id <> new.id and learning_at between new.learning_at - interval '10 minutes' and new.learning_at
    )
  ) then return null; end if;

  -- Another phone may have opened the day's session later than this answer was given.
  select * into later from public.user_word_learning_completion_log
  where user_id = new.user_id and user_glossary_book_id is not distinct from new.user_glossary_book_id
    and start_time > new.learning_at
  order by start_time limit 1;
  if later.status = 'IN_PROGRESS' and private.is_same_day(later.start_time, new.learning_at) then
    update public.user_word_learning_completion_log set start_time = new.learning_at where id = later.id;
  else
    insert into public.user_word_learning_completion_log (user_id, user_glossary_book_id, start_time, created_at)
    values (new.user_id, new.user_glossary_book_id, new.learning_at, new.learning_at);
  end if;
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
  if recent.status = 'IN_PROGRESS' and private.is_same_day(recent.start_time, now()) then
    return next recent;
    return;
  end if;
  -- The phone's clock, by which the last session ended, may be ahead.
  start := greatest(now(), recent.end_time + interval '1 millisecond');
  return query insert into public.user_word_learning_completion_log (user_id, user_glossary_book_id, start_time, created_at)
    values (auth.uid(), book_id::uuid, start, start) returning *;
end $$;

-- Closes the book's last session or, for a day that is reported late, the one of the moment at which it was finished. It ends
-- with its last answer, so that it counts for the right day, and lasts as long as the learner needed for the answers. The
-- list of words is worked out here.
create function public.finish_current_learning_session(
  book_id text default null, words_list jsonb default null, finished_at timestamptz default 'infinity'
) returns setof public.user_word_learning_completion_log
language plpgsql security definer set search_path = '' as $$
declare
  current public.user_word_learning_completion_log;
begin
  select * into current from private.session_at(book_id::uuid, finished_at);
  return query
    with answers as (
      select * from public.user_word_learning_log
      where user_id = auth.uid() and user_glossary_book_id is not distinct from current.user_glossary_book_id
        and response_time_ms is not null and learning_at >= current.start_time
        and learning_at < coalesce(
          (select min(start_time) from public.user_word_learning_completion_log
           where user_id = auth.uid() and user_glossary_book_id is not distinct from current.user_glossary_book_id
             and start_time > current.start_time),
          'infinity')
    ),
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

-- As if the learner had never learned these words; answers how many there are.
create function private.start_words_anew(words text[]) returns integer language plpgsql set search_path = '' as $$
declare
  done integer;
begin
  update public.user_word_learning_status set
    learning_status = 'unseen', familiarity_level = 0, correct_count = 0, consecutive_correct = 0, easiness_factor = 2.5,
    interval_days = 0, repetition_count = 0, next_review_at = null, updated_at = now()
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

-- A finished day stays finished, whatever another phone still answers of it: more words come only on request. The time that
-- those answers took belongs to the session that is over.
create or replace function private.open_session_at_answer() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  current public.user_word_learning_completion_log;
  later public.user_word_learning_completion_log;
  is_late boolean;
begin
  if new.user_id is distinct from auth.uid() or new.response_time_ms is null then return null; end if;
  select * into current from private.session_at(new.user_glossary_book_id, new.learning_at);
  if current.status = 'IN_PROGRESS' and (
    private.is_same_day(current.start_time, new.learning_at) or exists (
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
    if private.is_same_day(later.start_time, new.learning_at) then
      update public.user_word_learning_completion_log set
        start_time = new.learning_at,
        learning_duration = learning_duration + case status when 'DONE' then new.response_time_ms else 0 end
      where id = later.id;
      return null;
    end if;
  end if;

  if is_late or (current.status = 'DONE' and private.is_same_day(current.start_time, new.learning_at)) then
    update public.user_word_learning_completion_log
    set learning_duration = learning_duration + new.response_time_ms where id = current.id;
    return null;
  end if;
  insert into public.user_word_learning_completion_log (user_id, user_glossary_book_id, start_time, created_at)
  values (new.user_id, new.user_glossary_book_id, new.learning_at, new.learning_at);
  return null;
end $$;

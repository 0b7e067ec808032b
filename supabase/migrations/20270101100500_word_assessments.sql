-- Only procedures write to these two.
create table public.word_assessment_sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  user_glossary_book_id uuid,
  source_completion_log_id uuid references public.user_word_learning_completion_log on delete set null,
  assessment_date date not null default private.day_of(now()),
  mode text not null default 'app' check (mode in ('app', 'paper')),
  status text not null default 'in_progress' check (status in ('in_progress', 'completed')),
  started_at timestamptz not null default now(),
  completed_at timestamptz,
  unique (user_id, source_completion_log_id, mode)
);
call private.give_to_learners('public.word_assessment_sessions', 'select');

create table public.word_assessment_items (
  id uuid primary key,
  session_id uuid not null references public.word_assessment_sessions on delete cascade,
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  word text not null,
  original_learning_status text not null,
  original_status_updated_at timestamptz,
  result text not null default 'pending' check (result in ('pending', 'passed', 'failed')),
  hint_used boolean not null default false,
  error_count integer not null default 0,
  response_time_ms integer,
  assessed_at timestamptz,
  relearn_applied_at timestamptz,
  unique (session_id, word)
);
create index on public.word_assessment_items (user_id);
call private.give_to_learners('public.word_assessment_items', 'select');

-- A test of words. One that was begun after the same session, or with the same book, is gone on with.
create function public.create_word_assessment_batch(
  p_items jsonb, p_mode text default 'app', p_user_glossary_book_id text default null,
  p_source_completion_log_id text default null
) returns setof public.word_assessment_sessions
language plpgsql security definer set search_path = '' as $$
declare
  session public.word_assessment_sessions;
begin
  if auth.uid() is null then return; end if;
  select * into session from public.word_assessment_sessions
  where user_id = auth.uid() and mode = p_mode
    and source_completion_log_id is not distinct from p_source_completion_log_id::uuid
    and user_glossary_book_id is not distinct from p_user_glossary_book_id::uuid
    and (status = 'in_progress' or source_completion_log_id is not null)
  order by started_at desc limit 1;
  if not found then
    if p_source_completion_log_id is not null and not exists (
      select from public.user_word_learning_completion_log
      where id = p_source_completion_log_id::uuid and user_id = auth.uid()
    ) then
      raise exception 'There is no such session' using errcode = 'P0002';
    end if;
    insert into public.word_assessment_sessions (user_id, user_glossary_book_id, source_completion_log_id, mode)
    values (auth.uid(), p_user_glossary_book_id::uuid, p_source_completion_log_id::uuid, p_mode)
    returning * into session;
    insert into public.word_assessment_items
      (id, session_id, user_id, word, original_learning_status, original_status_updated_at)
    select id, session.id, auth.uid(), word, original_learning_status, original_status_updated_at
    from jsonb_to_recordset(p_items)
      as _(id uuid, word text, original_learning_status text, original_status_updated_at timestamptz);
  end if;
  return next session;
end $$;

-- What is known of an answer. A mistake or a hint at any time fails the word, and a failed word is learned again.
create function public.record_word_assessment_evidence(
  p_assessment_item_id text, p_completed boolean, p_hint_used boolean, p_error_count integer,
  p_response_time_ms integer default null
) returns setof public.word_assessment_items
language plpgsql security definer set search_path = '' as $$
declare
  item public.word_assessment_items;
begin
  select * into item from public.word_assessment_items
  where id = p_assessment_item_id::uuid and user_id = auth.uid() for update;
  if not found then raise exception 'There is no such word in a test' using errcode = 'P0002'; end if;

  -- After a failed try to hand in a test on paper, the learner may have found another mistake.
  if item.result = 'pending' or (p_completed and item.result = 'passed') then
    item.hint_used := item.hint_used or p_hint_used;
    item.error_count := greatest(item.error_count, p_error_count);
    item.response_time_ms := coalesce(p_response_time_ms, item.response_time_ms);
    if p_completed then
      item.result := case when item.hint_used or item.error_count > 0 then 'failed' else 'passed' end;
      item.assessed_at := now();
    end if;
  end if;
  if p_completed and item.result = 'failed' and item.relearn_applied_at is null then
    perform private.start_words_anew(array[item.word]);
    item.relearn_applied_at := now();
  end if;
  update public.word_assessment_items set
    hint_used = item.hint_used, error_count = item.error_count, response_time_ms = item.response_time_ms,
    result = item.result, assessed_at = item.assessed_at, relearn_applied_at = item.relearn_applied_at
  where id = item.id;
  update public.word_assessment_sessions set status = 'completed', completed_at = now()
  where id = item.session_id and status <> 'completed'
    and not exists (select from public.word_assessment_items where session_id = item.session_id and result = 'pending');
  return next item;
end $$;

grant execute on function public.create_word_assessment_batch, public.record_word_assessment_evidence to authenticated;
revoke execute on function public.create_word_assessment_batch, public.record_word_assessment_evidence from public, anon;

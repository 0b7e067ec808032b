-- A learner may have several phones, some of them offline for days. Each works out what its answers make of a word from the
-- progress that it knows. When there is newer progress by now, nothing is written: the phone is told of it, and works out
-- anew what its answers make of that. So no phone undoes what another one has learned, and no answer counts twice.
create function public.keep_word_answers(p_statuses jsonb, p_answers jsonb) returns jsonb
language plpgsql set search_path = '' as $$
declare
  known uuid[];
  is_kept boolean;
begin
  perform pg_advisory_xact_lock(hashtextextended(auth.uid()::text, 0)); -- one phone after the other
  known := array(
    select log.id from jsonb_to_recordset(p_answers) as answer(id uuid)
    join public.user_word_learning_log as log on log.user_id = auth.uid() and log.id = answer.id
  );
  is_kept := known = '{}' and not exists (
    select from jsonb_to_recordset(p_statuses) as new(word text, based_on timestamptz)
    left join public.user_word_learning_status as old on old.user_id = auth.uid() and old.word = new.word
    where old.updated_at is distinct from new.based_on
  );
  if is_kept then
    delete from public.user_word_learning_status
    where user_id = auth.uid() and word in (select value ->> 'word' from jsonb_array_elements(p_statuses));
    insert into public.user_word_learning_status
      select * from jsonb_populate_recordset(null::public.user_word_learning_status, p_statuses);
    insert into public.user_word_learning_log
      select * from jsonb_populate_recordset(null::public.user_word_learning_log, p_answers) order by learning_at;
  end if;
  return jsonb_build_object('is_kept', is_kept, 'known_answers', known, 'statuses', (
    select coalesce(jsonb_agg(status), '[]') from public.user_word_learning_status as status
    where user_id = auth.uid() and word in (select value ->> 'word' from jsonb_array_elements(p_statuses))
  ));
end $$;
revoke execute on function public.keep_word_answers from public, anon;
grant execute on function public.keep_word_answers to authenticated;

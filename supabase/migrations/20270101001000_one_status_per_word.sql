-- Two devices that were offline may both have begun the same word. One row remains, under the id that came last and with
-- the progress that is newer, so neither device is refused and nothing learned is lost.
create function private.keep_one_status() returns trigger language plpgsql set search_path = '' as $$
declare
  other public.user_word_learning_status;
begin
  delete from public.user_word_learning_status
  where user_id = new.user_id and word = new.word and id <> new.id returning * into other;
  if other.updated_at > new.updated_at then
    other.id := new.id;
    return other;
  end if;
  return new;
end $$;
create trigger keep_one_status before insert on public.user_word_learning_status
  for each row execute function private.keep_one_status();

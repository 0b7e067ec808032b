-- Whoever knows or works out the id of another's row must neither hang an own row on it nor take its place: a row is known by
-- its learner and its id, and leads only to rows of the same learner.

-- Rows that somebody hung on another's. Nobody sees them, and they keep the owner from adding the same.
delete from public.user_glossary_book_words as word using public.user_glossary_books as book
  where book.id = word.user_glossary_book_id and book.user_id <> word.user_id;
delete from public.user_sentence_book_sentences as sentence using public.user_sentence_books as book
  where book.id = sentence.user_sentence_book_id and book.user_id <> sentence.user_id;
delete from public.sentence_dictation_word_mistakes as mistake using public.sentence_dictation_records as record
  where record.id = mistake.record_id and record.user_id <> mistake.user_id;

-- The tables into which learners write. The references to a key go with it.
do $$
declare
  name text;
begin
  foreach name in array array[
    'user_glossary_books', 'user_glossary_book_words', 'user_word_learning_status', 'user_word_learning_log',
    'user_sentence_books', 'user_sentence_book_sentences', 'user_voice_tones', 'typing_practice_records',
    'sentence_dictation_records', 'sentence_dictation_word_mistakes'
  ] loop
    execute format('alter table public.%I drop constraint %I cascade', name, name || '_pkey');
    execute format('alter table public.%I add primary key (user_id, id)', name);
    execute format('drop index if exists public.%I', name || '_user_id_idx'); -- the key does its work
  end loop;
end $$;

alter table public.user_glossary_book_words
  drop constraint user_glossary_book_words_user_glossary_book_id_word_key,
  add unique (user_id, user_glossary_book_id, word),
  add foreign key (user_id, user_glossary_book_id) references public.user_glossary_books on delete cascade;

drop index public.user_sentence_book_sentences_user_sentence_book_id_idx;
create index on public.user_sentence_book_sentences (user_id, user_sentence_book_id);
alter table public.user_sentence_book_sentences
  add foreign key (user_id, user_sentence_book_id) references public.user_sentence_books on delete cascade;

alter table public.sentence_dictation_records
  drop constraint sentence_dictation_records_client_record_id_key,
  add unique (user_id, client_record_id);
alter table public.sentence_dictation_word_mistakes
  drop constraint sentence_dictation_word_mistakes_record_id_position_word_key,
  add unique (user_id, record_id, position, word),
  add foreign key (user_id, record_id) references public.sentence_dictation_records on delete cascade;

-- A hosted project gives everybody all rights to each new table and view. What learners only read has no other protection.
alter default privileges in schema public revoke all on tables from anon, authenticated;
revoke all on all tables in schema public from anon, authenticated;
grant select on public.glossary_book_categories, public.glossary_books, public.glossary_word_options,
  public.view_glossary_book_categories, public.view_glossary_book_list, public.view_glossary_word_options
  to anon, authenticated;
grant select, insert, update, delete on public.user_glossary_books, public.user_glossary_book_words,
  public.user_word_learning_status, public.user_word_learning_log, public.user_sentence_books,
  public.user_sentence_book_sentences, public.user_voice_tones, public.user_settings to authenticated;
grant select, insert on public.typing_practice_records, public.sentence_dictation_records,
  public.sentence_dictation_word_mistakes to authenticated;
grant select, delete on public.typing_word_mistakes to authenticated;
grant select on public.user_word_learning_completion_log, public.word_assessment_sessions, public.word_assessment_items,
  public.typing_daily_statistics, public.view_user_learning_summary to authenticated;

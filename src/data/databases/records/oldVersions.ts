/** For tests: how each version of the app changed the file, with the index that it made for each list of columns. */
export const oldVersions: readonly (readonly [
  version: number,
  changes: string,
  indexes: Readonly<Record<string, string[]>>,
])[] = [
  [
    20250105000000,
    `CREATE TABLE UserGlossaryBookWord (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_glossary_book_id VARCHAR, user_id VARCHAR, word VARCHAR, created_at DATETIME);
     CREATE TABLE GlossaryBookCategory (_store_id INTEGER PRIMARY KEY, id INTEGER UNIQUE, name VARCHAR, lang VARCHAR, parent_id INTEGER);
     CREATE TABLE UserGlossaryBook (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_id VARCHAR, name VARCHAR, description VARCHAR, cover_url VARCHAR, glossary_book_id VARCHAR, is_default BOOLEAN, status VARCHAR, type VARCHAR, created_at DATETIME, updated_at DATETIME, file_path VARCHAR);
     CREATE TABLE UserWordLearningCompletionLog (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_id VARCHAR, learning_duration INTEGER, content VARCHAR, created_at DATETIME);
     CREATE TABLE GlossaryBook (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, lang VARCHAR, name VARCHAR, description VARCHAR, cover_url VARCHAR, word_count INTEGER, file_path VARCHAR, created_at VARCHAR, updated_at VARCHAR, category_id INTEGER);
     CREATE TABLE UserWordLearningLog (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_id VARCHAR, word VARCHAR, learning_result INTEGER, learning_type INTEGER, response_time_ms INTEGER, status_before VARCHAR, status_after VARCHAR, learning_at DATETIME);
     CREATE TABLE UserWordLearningStatus (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_id VARCHAR, word VARCHAR, learning_status VARCHAR, familiarity_level INTEGER, correct_count INTEGER, total_attempts INTEGER, consecutive_correct INTEGER, easiness_factor DOUBLE, interval_days INTEGER, repetition_count INTEGER, first_learned_at DATETIME, last_studied_at DATETIME, next_review_at DATETIME, created_at DATETIME, updated_at DATETIME);
     CREATE TABLE GlossaryWordOptions (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, word VARCHAR, lang VARCHAR, options VARCHAR, created_at VARCHAR, updated_at VARCHAR);`,
    {
      UserGlossaryBookWord: ['id UNIQUE', 'user_glossary_book_id', 'user_id', 'word'],
      GlossaryBookCategory: ['id UNIQUE'],
      UserGlossaryBook: ['id UNIQUE'],
      UserWordLearningCompletionLog: ['id UNIQUE', 'user_id', 'created_at'],
      GlossaryBook: ['id UNIQUE'],
      UserWordLearningLog: ['id UNIQUE'],
      UserWordLearningStatus: ['id UNIQUE'],
      GlossaryWordOptions: ['id UNIQUE', 'word', 'lang'],
    },
  ],
  [
    20250729141229,
    `ALTER TABLE UserWordLearningCompletionLog ADD user_glossary_book_id VARCHAR;
     ALTER TABLE UserWordLearningLog ADD user_glossary_book_id VARCHAR;`,
    {},
  ],
  [20250730032604, 'ALTER TABLE UserGlossaryBook ADD word_count INTEGER;', {}],
  [
    // Making the table anew, this version forgot two of its indexes. The next start brought them back.
    20250805094346,
    `DROP TABLE UserWordLearningCompletionLog;
     CREATE TABLE UserWordLearningCompletionLog (_store_id INTEGER PRIMARY KEY, id VARCHAR, user_id VARCHAR, learning_duration INTEGER, content VARCHAR, user_glossary_book_id VARCHAR, created_at VARCHAR, start_time VARCHAR, end_time VARCHAR, status VARCHAR);`,
    { UserWordLearningCompletionLog: ['id UNIQUE', 'user_id', 'created_at'] },
  ],
  [
    20250805102145,
    'CREATE TABLE UserLearningSummary (_store_id INTEGER PRIMARY KEY, user_id VARCHAR UNIQUE, total_learning_seconds INTEGER, today_learning_seconds INTEGER, total_learning_days INTEGER, mastered_words_count INTEGER, consecutive_checkin_days INTEGER, total_checkin_days INTEGER, last_checkin_date VARCHAR, checkin_calendar VARCHAR, updated_at VARCHAR);',
    { UserLearningSummary: ['user_id UNIQUE'] },
  ],
  [20250820095143, 'ALTER TABLE GlossaryBookCategory ADD sort INTEGER; ALTER TABLE GlossaryBook ADD sort INTEGER;', {}],
  [
    20251122000000,
    'CREATE TABLE UserVoiceTone (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_id VARCHAR, key VARCHAR, display_name VARCHAR, gender VARCHAR, audio_url VARCHAR, created_at DATETIME, updated_at DATETIME);',
    { UserVoiceTone: ['id UNIQUE', 'user_id'] },
  ],
  [
    20251217155114,
    'CREATE TABLE UserSentenceBook (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_id VARCHAR, name VARCHAR, description VARCHAR, cover_url VARCHAR, is_default BOOLEAN, sentence_count INTEGER, status VARCHAR, created_at DATETIME, updated_at DATETIME);',
    { UserSentenceBook: ['id UNIQUE', 'user_id'] },
  ],
  [
    20251217155851,
    'CREATE TABLE UserSentenceBookSentence (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_id VARCHAR, user_sentence_book_id VARCHAR, sentence VARCHAR, translation VARCHAR, audio_url VARCHAR, source_type VARCHAR, source_id VARCHAR, source_position VARCHAR, source_title VARCHAR, notes VARCHAR, created_at DATETIME, updated_at DATETIME);',
    { UserSentenceBookSentence: ['id UNIQUE', 'user_id', 'user_sentence_book_id'] },
  ],
  [
    20260730163501,
    `CREATE TABLE WordAssessmentItem (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, session_id VARCHAR, user_id VARCHAR, word VARCHAR, original_learning_status VARCHAR, original_status_updated_at DATETIME, result VARCHAR, hint_used BOOLEAN, error_count INTEGER, response_time_ms INTEGER, assessed_at DATETIME, relearn_applied_at DATETIME);
     CREATE TABLE WordAssessmentSession (_store_id INTEGER PRIMARY KEY, id VARCHAR UNIQUE, user_id VARCHAR, user_glossary_book_id VARCHAR, source_completion_log_id VARCHAR, assessment_date VARCHAR, mode VARCHAR, status VARCHAR, started_at DATETIME, completed_at DATETIME);`,
    {
      WordAssessmentItem: ['id UNIQUE', 'session_id', 'user_id', 'session_id, word UNIQUE'],
      WordAssessmentSession: [
        'id UNIQUE',
        'user_id',
        'assessment_date',
        'user_id, source_completion_log_id, mode UNIQUE',
      ],
    },
  ],
]

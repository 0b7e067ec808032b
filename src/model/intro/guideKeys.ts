/** There while the server hasn't got the answers of the first run, and while its word book hasn't come. */
export const guideAnswersKey = 'guide_answers'
export const starterBookKey = 'starter_glossary_book'

/** Words and phrases that a learner isn't shown: vulgar ones, insults, and single letters out of subtitles. */
export const unfit = new RegExp(
  [
    // In any word, but not in "snigger", "swanky" and "pussy willow".
    String.raw`fuck|cocksuck|motherf|faggot|asshole|blowjob|bitch|\bwhore|\bslut|\bcunt|\bnigg(er|a)s?\b|\bturds?\b|\bwank(s|ed|er|ers|ing)?\b|\bjerk[- ]?off\b`,
    String.raw`\b(bull|chicken|horse|dip|gob|diddly)?-?shit(e|es|s|ty|tiest|ter|ting|ted|heads?|house|houses|less|list|load|work)?\b`,
    // As whole words: "cocktail" and "title" are harmless.
    `^(arse(hole)?|ass|dick(head)?|twat|putz|cocks|tits?|boobs|fag|horny|pussy|pussies|chink|gook|kike|spic|spick|spik|jap|wog|wop|coon|darky|darkie|cum|crap|crapper|piss(ed|ing|er)?|fart(ing)?|bollocks?|bastard|goddam|goddamn(ed)?|hand job|clit|tosser|floozy|floozie|homo|bonk|eff|get laid|have it (away|off)|gyp|gip|gringo|sodding|mentally retarded|blackface|bugger(y|ed)?|titty|porno|hooker|schmuck|whitey|honky|redskin|squaw|negro|negress|yid|dago|wetback|dildo|pecker|boner|bimbo)$`,
    // A movement, a sect, a misprint, and letters.
    '^(east turkestan islamic movement|falun gong|give-up the ghost|[b-hj-z])$',
  ].join('|'),
  'i',
)

/** What the dictionaries say of such a sense. */
export const insult =
  /ethnic slur|(offensive|insulting|disparaging|derogatory|contemptuous|obscene|vulgar|taboo)( and insulting)? (word|term|name|slang)|offensive (names|terms)|^(slang|obscene|vulgar|\((slang|obscene|vulgar|ethnic slur)\)) .*(offensive|genital|sexual|intercourse|homosexual|lesbian)/i

/** Chinese words that stand for a harmless English one as well. */
export const unfitChinese = /鸡巴|鸡奸|屄|肏|屌|屁眼|屁股眼|婊|打手枪|性交|杂种|他妈/

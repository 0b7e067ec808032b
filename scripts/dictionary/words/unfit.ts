/** Words and phrases that a learner isn't shown: vulgar ones, insults, and single letters out of subtitles. */
export const unfit =
  /fuck|shit|nigg|cunt|whore|pussy|slut|faggot|bitch|asshole|cocksuck|motherf|wank|\bturds?\b|^(arse|ass|dick|cock|tits?|boobs?|fag|horny|chink|gook|kike|spic|spick|spik|jap|wog|wop|coon|darky|darkie|cum|craps?|piss(ed|ing)?|fart(ing)?|prick|bollocks|bastard|goddamn(ed)?|goddam|blowjob|hand job|clit|crapper|pisser|tosser|floozy|floozie|homo|bonk|eff|get laid|have it (away|off)|gyp|gip|gringo|head-shrinker|rothschild|coon bear|sodding|east turkestan islamic movement|falun gong|give-up the ghost|mentally retarded|blackface|bugger(y|ed)?|cassie|tammy|marc|titty|porno|hooker|fanny|schmuck|whitey|honky|redskin|squaw|negro|negress|oriental|yid|dago|wetback|[b-hj-z])$/i

/** What the dictionaries say of such a sense. */
export const insult =
  /ethnic slur|(offensive|insulting|disparaging|derogatory|contemptuous|obscene|vulgar|taboo)( and insulting)? (word|term|name|slang)|offensive (names|terms)|^(slang|obscene|vulgar|\((slang|obscene|vulgar|ethnic slur)\)) .*(offensive|genital|sexual|intercourse|homosexual|lesbian)/i

/** Chinese words that stand for a harmless English one as well: a gizmo, a detective, nonsense. */
export const unfitChinese = /鸡巴|鸡鸡|屄|肏|屌|屁眼|屁股眼|屁事|狗屁|淫穴|婊|那话儿|鸟人|打手枪|摞管|工口|酷毙/

/*
 * Corrects the form of a verb that follows another word: a modal, do, to, a preposition or a
 * second verb. Some rules capture the leading words and the verb, and reshape the verb with
 * inForm; others check the verb by lookahead and merely insert or drop "to". A wrong past is
 * looked up in wrongPasts, and after be or have the result goes on through inForm to become a
 * participle. Rules that rebuild a clause also change the pronoun: "want that he" becomes "want
 * him to", and "suggest me to" becomes "suggest that I".
 */
import {
  after,
  allPasts,
  anyone,
  base,
  doing,
  end,
  inForm,
  number,
  onlyVerbs,
  pasts,
  start,
  thirds,
  wrongPasts,
} from './classes'
import { type Mistake, re } from './Mistake'

/**
 * The repair depends on what stands after the modal. An extra word is dropped, "should not to go"
 * to "should not go", and a wrong form is brought back to its base. "Found" after can't or
 * couldn't has its own rule, which asks for an object such as it or the: "couldn't found it"
 * becomes "couldn't find it".
 */
const afterModal = '情态动词后面直接接动词原形。'
/**
 * The tense stays in do, does or did, so the verb can go back to its base: "didn't had" becomes
 * "didn't have", and "What did you saw" becomes "What did you see". In the two rules for questions
 * the captured part already ends with a space, so their callbacks add none; the callbacks for
 * statements do.
 */
const afterDo = 'do、does、did 后面用动词原形。'
/**
 * Holds where "to" belongs to the verb, as in "want to thanks", which becomes "want to thank". It
 * must not be stretched to "look forward to", where "to" is a preposition: that rule works the
 * other way and makes "hear from" into "hearing from".
 */
const afterTo = 'to 后面用动词原形。'
/**
 * Verbs of more than one word are taken apart first, since inForm gets a single word here. In
 * "thank you for help me" the verb is "help me": the first word becomes "helping", the replace
 * with ^\w+ leaves " me", and together they give "helping me". After "afraid of to", be, do and
 * have come from a small table, and other verbs from inForm: "afraid of to be late" becomes
 * "afraid of being late".
 */
const afterPreposition = '介词后面用 -ing 形式。'
const twoVerbs = '两个动词之间要加 to。'
/**
 * Bare alternatives, which a pattern has to bracket. That "can" stands before "can't" does no
 * harm, because the patterns want a space next: on "can't" the short form fails there and the
 * longer one is tried. Two rules read this list, those for third-person and -ing forms; the others
 * name their modals themselves, so a modal added here doesn't reach them.
 */
const modal = "can|can't|cannot|could|couldn't|will|won't|would|must|should|shouldn't"
/**
 * The order counts. One rule for like and want cuts this string from the first "|did" to its end,
 * which leaves "don't|doesn't"; a form put after "didn't" would be lost there, and "didn't" moved
 * to the front would stay in. The last rule of the table trims `after` in the same way, from the
 * first "| (?:" on, and closes the bracket again, so it too depends on how that string is written.
 */
const does = "don't|doesn't|didn't|do not|does not|did not"

/** The form that a verb takes after another word. */
// biome-ignore format: a table
export const verbForms: readonly Mistake[] = [
  [re`\b((?:is|are|was|were|be|been|have|has|had|'ve|being)(?: (?:never|just|already|not|also))?) (${[...wrongPasts.keys()].join('|')})\b`, (_, be, verb) => `${be} ${inForm(wrongPasts.get(verb?.toLowerCase() ?? '') ?? '', 'done')}`, '不规则动词的过去分词要单独记。'],
  [re`\b(${[...wrongPasts.keys()].join('|')})\b`, (verb) => wrongPasts.get(verb.toLowerCase()) ?? verb, '不规则动词的过去式要单独记。'],
  [re`${start}((?:${anyone}) (?:can|can't|cannot|could|couldn't|must|mustn't|should|shouldn't)) to (?=(?:${base}|do|be|have|help)\b)`, '$1 ', afterModal],
  [re`\b((?:${anyone}) (?:${modal})) (?!needs\b)(${thirds})\b(?! and\b)`, (_, before, verb) => `${before} ${inForm(verb, 'base')}`, afterModal],
  [re`${start}((?:${anyone}) (?:${modal})) (${doing})\b`, (_, before, verb) => `${before} ${inForm(verb, 'base')}`, afterModal],
  [re`${start}((?:${anyone}) (?:can|could|will|would|must|should)) (${pasts}|${allPasts})\b`, (_, before, verb) => `${before} ${inForm(verb, 'base')}`, afterModal],
  [re`${start}((?:${anyone}) (?:will|must|can|should)) be (?=(?:go|come|buy|eat|take|see|become|meet|learn|tell|visit|stay)\b)`, '$1 ', afterModal],
  [re`\b(${does}) (${pasts}|saw|felt|had)\b`, (_, before, verb) => `${before} ${inForm(verb, 'base')}`, afterDo],
  [re`\b((?:${anyone}) (?:${does})) has\b`, '$1 have', afterDo],
  [re`\b((?:${anyone}) (?:${does})) (${thirds})\b`, (_, before, verb) => `${before} ${inForm(verb, 'base')}`, afterDo],
  [re`^((?:did|do|does|don't|didn't|doesn't) (?:${anyone}) )(${pasts}|saw|felt|had|has|${thirds})\b`, (_, before, verb) => `${before}${inForm(verb, 'base')}`, afterDo],
  [re`^((?:what|where|when|why|how|who) (?:did|do|does) (?:${anyone}) )(${pasts}|saw|felt|had|has|${thirds})\b`, (_, before, verb) => `${before}${inForm(verb, 'base')}`, afterDo],
  [re`${start}((?:${anyone}) (?:want|wants|wanted|need|needs|needed|have|has|had|hope|hopes|hoped|decided|plan|like|likes|would like) to|(?:i|we|he|she|they|you)'d like to) (${pasts}|${doing}|${thirds})\b`, (_, before, verb) => `${before} ${inForm(verb, 'base')}`, afterTo],
  [re`${start}((?:${anyone}) (?:want|wants|wanted|hope|hopes|hoped|decided|forgot|forget|would like)|i'd like|would you like) (?=(?:${onlyVerbs}|visit|travel|study|stay|play|watch)\b)(?!(?:travel|study) \w+s?${end})`, '$1 to ', twoVerbs],
  [re`${start}((?:${anyone}) (?:need|needs|needed)) (?=(?:go|see|buy|eat|learn|ask|become|tell|speak|write|meet)\b)`, '$1 to ', twoVerbs, /\b(?:not|only|but|never|no)\b/i],
  [re`${start}((?:${anyone}) (?:like|likes|love|loves)) (?=(?:play (?:the|basketball|football|tennis|games|computer|badminton|ping|with|piano|guitar|chess|volleyball)|watch (?:tv|movies|films|television|the|videos)|listen to|read (?:books|a|the|novels|stories)|eat|go|learn|buy|sing songs|speak|make|write|talk to|drink|get up|meet)\b|(?:swim|sing|draw|read|write)${end})`, '$1 to ', twoVerbs],
  [re`${start}((?:${anyone}) (?:will|'ll)) can\b`, '$1 be able to', 'will 后面不能用 can；说 will be able to。'],
  [re`\b(${anyone}) (?:don't|doesn't|do not|does not) can\b`, "$1 can't", "can 的否定是 can't，不加 do。"],
  [re`\b((?:want|wants|wanted|would like|'d like) to) thanks\b`, '$1 thank', afterTo],
  [re`^(after|before) (eat|finish|go|take|do|make|see|hear|come|arrive|buy|have)\b(?! (?:to|not)\b)`, (_, before, verb) => `${before} ${inForm(verb ?? '', 'doing')}`, afterPreposition],
  [re`\b(spen[dt]s? (?:(?:one|${number}|\d+|an?|many|several|a lot of|lots of|much|all my|all day|half an) )+(?:minutes?|hours?|days?|weeks?|months?|time)) (?:to|for|on) (${base}|${doing}|do|doing)\b`, (_, before, verb) => `${before} ${inForm(verb ?? '', 'doing')}`, 'spend 时间后面用 -ing 形式。'],
  [re`\b(it(?: is|'s|was| was) (?:very |so |too |really )?(?:difficult|hard|easy|important|necessary|impossible|good|useful) for (?:me|us|him|her|them|you)) (?=(?:${onlyVerbs}|study|sleep|do|get up|work with)\b)`, '$1 to ', '这里要用 to 加动词原形。'],
  [re`\b((?:would|do) you mind) to (${base}|do|help)\b`, (_, mind, verb) => `${mind} ${inForm(verb ?? '', 'doing')}`, 'mind 后面用 -ing 形式。'],
  [re`\b((?:helps?|helped) (?:me|us|him|her|them) to) (${doing})\b`, (_, help, verb) => `${help} ${inForm(verb ?? '', 'base')}`, afterTo],
  [re`\b((?:invites?|invited|asks?|asked|wants?|wanted|allows?|allowed) (?:me|him|us|them)) (?=(?:go|come|see|eat|buy|give|speak|learn|become|join|stay|meet|write|bring|sit)\b)`, '$1 to ', '这里要用 to 加动词原形。'],
  [re`\b(my (?:dream|goal|plan|wish) is) (?=(?:${onlyVerbs}|travel|study|work|visit|be|have)\b)`, '$1 to ', '这里要用 to 加动词原形。'],
  [re`\b(helps?|helped) (me|us|him|her|them) (${doing})\b`, (_, help, who, verb) => `${help} ${who} ${inForm(verb ?? '', 'base')}`, 'help somebody 后面用动词原形。'],
  [re`${start}((?:i am|i'm|i was|we are|we're|we were|i got|i'm getting)(?: not)? used to) (${onlyVerbs}|live|work|study|sleep|drink|cook|walk|wake up)\b`, (_, used, verb = '') => `${used} ${inForm(verb.split(' ')[0] ?? '', 'doing')}${verb.replace(/^\w+/, '')}`, '“习惯做某事”是 be used to doing。'],
  [re`\b(was|were) (build|write|make|steal|choose|invent|break|take) (?=by\b|in \d{4}\b)`, (_, be, verb) => `${be} ${inForm(verb ?? '', 'done')} `, '被动语态用 be 加过去分词。'],
  [re`^let's to (?=(?:${base}|do|have)\b)`, "Let's ", "let's 后面用动词原形，不加 to。"],
  [re`\b((?:teach|show) (?:me|us|him|her|them) how to do)(?=\s*[.,!?]|$)`, '$1 it', 'do 后面要有宾语。'],
  [re`\b((?:should|must|can) not) to (?=(?:${base}|be|do|have)\b)`, '$1 ', afterModal],
  [re`\b(succeed(?:s|ed)?) to (${base}|do)\b`, (_, succeed, verb) => `${succeed} in ${inForm(verb ?? '', 'doing')}`, '“成功做到”是 succeed in doing。'],
  [re`\b(can't|cannot|couldn't) found (?=(?:it|him|her|them|my|the|any)\b)`, '$1 find ', afterModal],
  [re`${start}((?:${anyone}) (?:${does.replace(/\|did.*$/, '')}) (?:like|want)) (?=(?:go|eat|buy|learn|speak|watch tv|see|become|walk|stay|wait)\b)`, '$1 to ', twoVerbs],
  [re`^(do you (?:like|want)) (?=(?:go|eat|buy|learn|speak|watch tv|see|become|drink (?:coffee|tea|water|some|something)|play (?:the|basketball|football|tennis|games))\b)`, '$1 to ', twoVerbs],
  [re`\b((?:${anyone}) (?:enjoy|enjoys|enjoyed|avoid|avoids|avoided)) to (${onlyVerbs}|play|watch|read|swim|run|walk|travel|cook|work|study|dance|do|be)\b`, (_, before, verb) => `${before} ${inForm(verb, 'doing')}`, '这个动词后面用 -ing 形式。'],
  [re`\b((?:${anyone}) (?:(?:have|has|had|just) )?(?:finish|finished)) to (do|read|write|eat|clean|watch|cook|wash|study|work)\b`, (_, before, verb) => `${before} ${inForm(verb, 'doing')}`, 'finish 后面用 -ing 形式。'],
  [re`\b(look(?:s|ed|ing)? forward to) (hear from|see you|see him|see her|see them|see it|meet|visit|receive|get|go|come|work with|learn)\b`, (_, before, verb) => `${before} ${inForm((verb ?? '').split(' ')[0] ?? '', 'doing')}${(verb ?? '').replace(/^\w+/, '')}`, 'look forward to 后面用 -ing 形式。'],
  [re`\b(thank(?:s| you)(?: very much| so much)? for) (tell|give|come|invite|teach|bring|send|take|make|let|listen|read|write|meet|wait|remind|help me|help us)\b`, (_, before, verb) => `${before} ${inForm((verb ?? '').split(' ')[0] ?? '', 'doing')}${(verb ?? '').replace(/^\w+/, '')}`, afterPreposition],
  [re`\bfor your help (me|us)\b`, 'for helping $1', afterPreposition],
  [re`\b(interested in|good at|instead of|afraid of|tired of|fond of|dream of|dreams of|how about|what about) (go|eat|learn|become|buy|speak|see|meet|take|make|tell|write|read|sing|swim|play (?:the|basketball|football|tennis|games|chess)|watch (?:tv|movies|films)|listen)\b`, (_, before, verb) => `${before} ${inForm((verb ?? '').split(' ')[0] ?? '', 'doing')}${(verb ?? '').replace(/^\w+/, '')}`, afterPreposition],
  [re`\b(afraid of|tired of|interested in|good at|fond of|instead of) to (${base}|be|do|have)\b`, (_, before, verb) => `${before} ${{ be: 'being', do: 'doing', have: 'having' }[verb ?? ''] ?? inForm(verb ?? '', 'doing')}`, afterPreposition],
  [re`\b(without) (tell|eat|know|see|ask|become|speak|listen|learn|understand) (?=\w)`, (_, before, verb) => `${before} ${inForm(verb, 'doing')} `, afterPreposition],
  [re`\b((?:my|his|her) (?:hobby is|hobbies are|favou?rite (?:sport|hobby|activity|thing) is)) (play|read|watch|listen|sing|swim|draw|collect|take|make|write|learn|go|do)\b`, (_, before, verb) => `${before} ${inForm(verb, 'doing')}`, '爱好是做某事，用 -ing 形式。'],
  [re`\bmy first time (?:to )?(come|go|visit|see|eat|play|take)\b(?! to be\b)`, (_, verb) => `my first time ${inForm(verb, 'doing')}`, 'my first time 后面用 -ing 形式。', /\bfirst time to\b/i],
  [re`\b((?:could|can|would|will) you please) to (?=[a-z])`, '$1 ', 'please 后面直接用动词原形。'],
  [re`^please to (?=(?:${onlyVerbs}|help|open|close|wait|call|be)\b)`, 'Please ', 'please 后面直接用动词原形。'],
  [re`\b(lets?) (me|us|him|her|them) to (?=(?:${onlyVerbs}|introduce|help|show|do|be|have|play|talk)\b)`, '$1 $2 ', 'let 后面用动词原形，不加 to。'],
  [re`\b(makes?|made) (me|us) to (?=(?:${base}|be|do|have)\b)`, '$1 $2 ', 'make somebody 后面用动词原形，不加 to。'],
  [re`\b((?:told|tells?|asked|asks?) (?:me|us|him|her|them)) (?:don't|do not) (?=[a-z])`, '$1 not to ', '“叫某人不要做”是 tell somebody not to do。'],
  [re`\b(${anyone}) (wants?|wanted) that (you|he|she|they|we|i) (?=(${onlyVerbs}|help|stay|work|study|play|do|be|have)\b)`, (_, who, want, other) => `${who} ${want} ${{ i: 'me', he: 'him', she: 'her', they: 'them', we: 'us' }[other?.toLowerCase() ?? ''] ?? other} to `, '“想让某人做”是 want somebody to do。'],
  [re`\b(suggest(?:ed|s)?) (me|him|her|us|them|you) to (?=(?:${onlyVerbs}|do|be|have|study|work|play|stay|visit|try|read|rest|change|start|stop|use|wait|call)\b)`, (_, suggest, who) => `${suggest} that ${{ me: 'I', him: 'he', her: 'she', us: 'we', them: 'they' }[who?.toLowerCase() ?? ''] ?? who} `, 'suggest 后面接 that 从句，动词用原形。'],
  [re`^do you can ((?!not\b)\w+)`, 'Can you $1', 'can 的问句把 can 放在前面，不加 do。'],
  [re`\b((?:don't|doesn't|didn't|do not|not) know how to do)${after.replace(/\| \(\?:.*$/, ')')}`, (all) => all.replace(/how to do/i, 'what to do'), '“不知道怎么办”是 don’t know what to do。'],
]

import type { Talk } from '../Talk'

/** C1 and C2: to weigh arguments, to persuade, and to say exactly what one means. */
// biome-ignore format: a table
export const proficient: readonly Talk[] = [
  {
    title: 'Working from home', titleZh: '居家办公', level: 'C1', about: /home office|remote|work(?:ing)? from home|居家|远程/i,
    steps: [
      { say: 'Suppose you could choose freely. How many days a week would you work from home, and what would decide it?', zh: '假如可以自由选择，你每周会在家工作几天？取决于什么？', model: 'Two, I think. Any more and I would lose touch with what is really going on in the team.', words: ['flexibility', 'isolate', 'productive'] },
      { say: 'What tends to get lost when people only meet on a screen?', zh: '人们只在屏幕上见面时，往往会失去什么？', model: 'The chance remarks over coffee, which often turn out to be the ones that matter.', words: ['spontaneous', 'remark', 'trust'] },
      { say: 'Should an employer be allowed to check what people do at home? Where would you draw the line?', zh: '雇主可以查看员工在家做什么吗？界线应该划在哪里？', model: 'Results may be measured, but watching somebody’s screen goes too far.', words: ['privacy', 'monitor', 'draw the line'] },
      { say: 'Some jobs can never be done from home. Is it fair that others can?', zh: '有些工作永远无法在家完成。其他人可以，这公平吗？', model: 'Not entirely, but forcing everybody to commute would help nobody.', words: ['equal', 'travel', 'balance'] },
      { say: 'Convince me, in three sentences, of the opposite of what you have just said.', zh: '用三句话说服我接受与你刚才相反的观点。', model: 'On the contrary, it is deeply unfair. Nurses cannot stay at home, and they are paid less as well. If we valued their work, we would at least pay for their way.', words: ['on the contrary', 'moreover', 'while'] },
    ],
  },
  {
    title: 'What schools are for', titleZh: '学校的意义', level: 'C1', about: /school|education|\bexams?\b|university|teacher|教育|考试|学校/i,
    steps: [
      { say: 'What is the most useful thing that you learned at school, and was it part of any lesson?', zh: '你在学校学到的最有用的东西是什么？它是课堂上教的吗？', model: 'How to get on with people I had not chosen. No teacher ever put it on the board.', words: ['curriculum', 'cooperate', 'discipline'] },
      { say: 'Exams reward those who can work under pressure. Is that a good reason to keep them?', zh: '考试奖励的是能承受压力的人。这足以成为保留考试的理由吗？', model: 'Up to a point. Life does put us under pressure, but rarely for exactly two hours.', words: ['pressure', 'assess', 'reward'] },
      { say: 'How would you find out what somebody is able to do, if not by an exam?', zh: '如果不考试，你会怎样了解一个人的能力？', model: 'I would give them a real problem, a week of time and somebody to talk to.', words: ['evaluate', 'portfolio', 'capable'] },
      { say: 'Machines can now write a decent essay. What should students still write themselves?', zh: '如今机器也能写出像样的文章。学生还应该亲自写什么？', model: 'Whatever they have not thought through yet, since writing is how one finds out.', words: ['essay', 'original', 'depend on'] },
      { say: 'If you ran a school for a year, what would you abolish first?', zh: '如果让你管一年学校，你会首先取消什么？', model: 'Homework over the holidays. Nobody has ever learned to love a subject that way.', words: ['abolish', 'introduce', 'subject'] },
    ],
  },
  {
    title: 'A difficult negotiation', titleZh: '艰难的谈判', level: 'C1', isRolePlay: true, about: /negotiat|contract|\bdeal\b|谈判|合同/i,
    steps: [
      { say: 'Let me be frank: your offer is twenty per cent above what your competitors charge. Why should we stay with you?', zh: '恕我直言，你们的报价比同行高两成。我们为什么要继续合作？', model: 'Because you would spend more than that on fixing what arrives late or broken.', words: ['competition', 'reliable', 'justify'] },
      { say: 'Reliability is hard to put into figures. What could you guarantee us in writing?', zh: '可靠性很难用数字衡量。你们能书面保证什么？', model: 'Delivery within ten days. For every day beyond that, we would take off two per cent.', words: ['guarantee', 'penalty', 'written'] },
      { say: 'That is a start. But we would still need a lower price for the first year.', zh: '这是个好的开始。但第一年我们仍然需要更低的价格。', model: 'We could meet you halfway, provided that you commit yourselves for three years.', words: ['condition', 'commit', 'compromise'] },
      { say: 'Three years is a long time, and the market is anything but stable. What if our needs change?', zh: '三年很长，市场又很不稳定。如果我们的需求变了怎么办？', model: 'Then either side may leave after eighteen months, with three months’ notice.', words: ['notice', 'stable', 'agreement'] },
      { say: 'I will have to put this to my board. How would you sum up our agreement in two sentences?', zh: '我得向董事会汇报。请用两句话概括我们的协议。', model: 'Ten per cent off in the first year, in return for a contract over three. Late deliveries are at our expense.', words: ['sum up', 'exchange', 'expense'] },
    ],
  },
  {
    title: 'White lies', titleZh: '善意的谎言', level: 'C2', about: /\bl(?:ie|ies|ying)\b|honest|truth|谎|诚实/i,
    steps: [
      { say: 'A friend has put years into a novel, and it is dreadful. She asks what you think. What do you say?', zh: '朋友花了好几年写一部小说，却写得很糟。她问你的看法，你会怎么说？', model: 'I would single out the one chapter that works and ask what she had in mind with the rest.', words: ['polite', 'dreadful', 'spare'] },
      { say: 'Is there a difference between lying and letting somebody believe what is convenient?', zh: '撒谎，和任由别人相信对自己方便的事，两者有区别吗？', model: 'Legally, perhaps. To the person who is deceived it hardly makes any.', words: ['deceive', 'deliberately', 'omit'] },
      { say: 'Whom does a white lie protect more often: the one who hears it, or the one who tells it?', zh: '善意的谎言更多时候保护的是谁：听的人，还是说的人？', model: 'The one who tells it, I suspect. Most of them save us an awkward minute.', words: ['awkward', 'suspect', 'motive'] },
      { say: 'Would you want your doctor to tell you everything? Qualify your answer.', zh: '你希望医生把一切都告诉你吗？请说明条件。', model: 'By and large, yes, though I would rather choose the moment myself.', words: ['on the whole', 'reluctant', 'diagnosis'] },
      { say: 'Put the case for complete honesty as someone would who has been badly hurt by it.', zh: '请站在一个曾被坦率深深伤害的人的立场，为彻底的诚实辩护。', model: 'It cost me a friendship, and even so I would not undo it: at least nothing that remained was make-believe.', words: ['even so', 'bitter', 'integrity'] },
    ],
  },
  {
    title: 'When machines decide', titleZh: '当机器做决定', level: 'C2', about: /machine|robot|artificial|\bAI\b|technology|人工智能|机器人|科技/i,
    steps: [
      { say: 'A program turns down your application for a flat and cannot say why. What exactly is it that you have been denied?', zh: '一个程序拒绝了你的租房申请，却说不出理由。你究竟被剥夺了什么？', model: 'Not so much the flat as the chance to object, which presupposes a reason.', words: ['transparent', 'object', 'random'] },
      { say: 'Suppose it is demonstrably fairer than the people it replaced. Does that settle the matter?', zh: '假设事实证明它比原先的人更公平，这个问题就解决了吗？', model: 'It settles whether to use it, not who answers for it when it is wrong.', words: ['responsible', 'bias', 'settle'] },
      { say: 'Who ought to be to blame when nobody could have foreseen the mistake?', zh: '如果没有人能预见到错误，应该由谁负责？', model: 'Whoever profits from it. That is how we treat the owners of dogs, after all.', words: ['blame', 'foresee', 'liable'] },
      { say: 'Which decision would you never leave to a machine, however good it became?', zh: '无论机器变得多好，哪种决定你永远不会交给它？', model: 'Whether to forgive somebody, since being spared by a formula would mean nothing.', words: ['forgive', 'dignity', 'permanent'] },
      { say: 'Sum up your position in one sentence that a sceptic could not easily pick apart.', zh: '用一句话概括你的立场，要让怀疑者难以反驳。', model: 'Let machines advise wherever they are better, and let people sign wherever somebody may be harmed.', words: ['subtle', 'admit', 'resist'] },
    ],
  },
  {
    title: 'What success means', titleZh: '何为成功', level: 'C2', about: /success|ambition|money|happiness|成功|幸福|野心/i,
    steps: [
      { say: 'Whom do you consider successful whom hardly anybody has ever heard of?', zh: '有没有一个几乎不为人知、你却认为很成功的人？', model: 'My old piano teacher. Half the town hums tunes that she once put up with.', words: ['obscure', 'passion', 'modest'] },
      { say: 'What would that person have had to give up in order to become famous?', zh: '那个人要出名，就得放弃什么？', model: 'Her afternoons, to begin with, and the luxury of not caring what anybody thought.', words: ['sacrifice', 'price', 'luxury'] },
      { say: 'It is often said that we regret what we did not do. Does that ring true to you?', zh: '人们常说，我们后悔的是没做过的事。你觉得是这样吗？', model: 'Only because the things we never did have had no opportunity to go wrong.', words: ['regret', 'afterwards', 'opportunity'] },
      { say: 'How much of what you have achieved was luck, and how would you know?', zh: '你取得的成就里，有多少是运气？你又怎么知道？', model: 'More than I care to admit. I was merely prepared when others happened to be away.', words: ['merit', 'admit', 'coincidence'] },
      { say: 'Write the sentence that you would like a friend to say about you in thirty years.', zh: '写一句话：你希望三十年后，朋友怎样评价你。', model: 'She took her work seriously and herself hardly at all.', words: ['sincere', 'remember', 'generous'] },
    ],
  },
]

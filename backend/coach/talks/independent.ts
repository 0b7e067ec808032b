import type { Talk } from '../Talk'

/** B1 and B2: to tell what happened, to solve problems, to give reasons. */
// biome-ignore format: a table
export const independent: readonly Talk[] = [
  {
    title: 'A trip to remember', titleZh: '难忘的旅行', level: 'B1', about: /travel|\btrip\b|holiday|vacation|旅行|旅游|度假/i,
    steps: [
      { say: 'Where did you go on your last trip?', zh: '你上次旅行去了哪里？', model: 'I went to Chengdu with two friends.', words: ['abroad', 'countryside', 'coast'] },
      { say: 'What did you enjoy most there?', zh: '在那里你最喜欢什么？', model: 'I enjoyed the food most, because it was so spicy.', words: ['scenery', 'local', 'enjoy'] },
      { say: 'Did anything go wrong on the way?', zh: '路上有没有出什么差错？', model: 'Yes, our train was late, so we missed the bus.', words: ['miss', 'delay', 'luggage'] },
      { say: 'How did you solve the problem?', zh: '你们是怎么解决的？', model: 'We took a taxi to the hotel.', words: ['solve', 'ask for', 'instead'], unless: /\b(?:no|nothing|not|never|didn't)\b/i },
      { say: 'Do you plan every day of a trip, or do you decide on the spot?', zh: '你旅行时每天都提前计划，还是到时候再决定？', model: 'I only book the hotel and decide the rest on the spot.', words: ['plan', 'decide', 'book'] },
      { say: 'If you had a month free, where would you travel, and why?', zh: '如果有一个月的假，你会去哪里旅行？为什么？', model: 'I would go to New Zealand, because I love mountains.', words: ['explore', 'island', 'dream'] },
    ],
  },
  {
    title: 'Trouble at the hotel', titleZh: '酒店里的麻烦', level: 'B1', isRolePlay: true, about: /hotel|reservation|check in|酒店|入住/i,
    steps: [
      { say: 'Good evening, and welcome. Do you have a reservation?', zh: '晚上好，欢迎光临。您有预订吗？', model: 'Yes, I booked a double room under the name of Li.', words: ['reservation', 'book', 'double'] },
      { say: 'I am sorry, I can only find a booking for tomorrow. Do you have a confirmation?', zh: '抱歉，我只找到明天的预订。您有确认信吗？', model: 'Yes, here is the e-mail. It says tonight.', words: ['confirm', 'email', 'mistake'] },
      { say: 'You are right, that was our mistake. We only have a room next to the lift tonight. Would that be all right?', zh: '您说得对，是我们弄错了。今晚只剩一间靠电梯的房间，可以吗？', model: 'I am afraid it will be noisy. Could I get a discount?', words: ['noisy', 'discount', 'afraid'] },
      { say: 'I can offer you a free breakfast, and another room tomorrow. What do you say?', zh: '我可以送您免费早餐，明天再给您换房。您看怎么样？', model: 'That sounds fair. What time is breakfast?', words: ['fair', 'offer', 'accept'] },
      { say: 'Here is your key. Is there anything else that I can do for you?', zh: '这是您的钥匙。还有什么可以帮您的吗？', model: 'Could you wake me up at seven, please?', words: ['wake up', 'towel', 'password'] },
    ],
  },
  {
    title: 'At the doctor’s', titleZh: '看医生', level: 'B1', isRolePlay: true, about: /doctor|\bill\b|sick|headache|hospital|医生|看病|生病/i,
    steps: [
      { say: 'Come in and take a seat. What seems to be the problem?', zh: '请进，请坐。哪里不舒服？', model: 'I have had a bad headache since yesterday.', words: ['headache', 'cough', 'fever'] },
      { say: 'How long have you had it, and does it get worse at any time of the day?', zh: '持续多久了？一天里有没有什么时候更严重？', model: 'For three days. It gets worse in the evening.', words: ['worse', 'since', 'pain'] },
      { say: 'Have you taken any medicine for it?', zh: '您吃过什么药吗？', model: 'I took some tablets, but they did not help.', words: ['medicine', 'tablet', 'help'] },
      { say: 'Are you allergic to anything?', zh: '您对什么东西过敏吗？', model: 'Yes, I am allergic to nuts.', words: ['allergic', 'nut'] },
      { say: 'How have you been sleeping, and are you under a lot of stress?', zh: '最近睡得怎么样？压力大吗？', model: 'I have been working late, so I only sleep five hours.', words: ['stress', 'sleep', 'worry'] },
      { say: 'Drink enough water, rest for two days and come back if it does not get better. Do you have any questions?', zh: '多喝水，休息两天，如果不见好再来。您还有什么问题吗？', model: 'Can I go to work, or should I stay at home?', words: ['rest', 'should', 'recover'] },
    ],
  },
  {
    title: 'Films and books', titleZh: '电影和书', level: 'B1', about: /film|movie|\bbooks?\b|novel|series|电影|小说|看书/i,
    steps: [
      { say: 'What is the last film or book that you could not stop thinking about?', zh: '最近哪部电影或哪本书让你念念不忘？', model: 'It was a film about a boy who wanted to become a dancer.', words: ['novel', 'series', 'character'] },
      { say: 'What is it about? Tell me the beginning, but not the end.', zh: '它讲的是什么？说说开头，别说结局。', model: 'A young woman finds a letter that was written fifty years ago.', words: ['story', 'discover', 'secret'], told: /\bit(?:'s| is| was) about\b|\b(?:film|movie|book|story|novel)(?: is| was)? about\b/i },
      { say: 'Which character are you most like, and why?', zh: '你最像哪个人物？为什么？', model: 'I am like her brother, because I also think too much.', words: ['brave', 'shy', 'similar'] },
      { say: 'Would you have ended the story in the same way?', zh: '换作是你，会安排一样的结局吗？', model: 'No, I would have let them meet again.', words: ['ending', 'surprising', 'instead'] },
      { say: 'Do you watch films in English? What makes it difficult?', zh: '你看英文电影吗？难在哪里？', model: 'Yes, but the actors speak so fast that I need subtitles.', words: ['subtitle', 'accent', 'fast'] },
    ],
  },
  {
    title: 'A healthy life', titleZh: '健康生活', level: 'B1', about: /health|sport|exercise|gym|\bfit\b|健康|运动|锻炼/i,
    steps: [
      { say: 'What do you do to stay healthy?', zh: '你怎样保持健康？', model: 'I go running twice a week and eat less sugar.', words: ['exercise', 'diet', 'sugar'] },
      { say: 'Which habit would you like to give up?', zh: '你想改掉哪个习惯？', model: 'I would like to stop looking at my phone in bed.', words: ['habit', 'give up', 'addicted'] },
      { say: 'What has kept you from changing it so far?', zh: '到目前为止，是什么让你没改成？', model: 'When I am stressed, I forget all my good plans.', words: ['lazy', 'effort', 'stress'] },
      { say: 'How do you relax after a hard day?', zh: '辛苦一天之后，你怎么放松？', model: 'I take a hot shower and talk to nobody for an hour.', words: ['relax', 'shower', 'calm'] },
      { say: 'What advice would you give a friend who is always tired?', zh: '如果朋友总是很累，你会给什么建议？', model: 'You should go to bed earlier and drink less coffee.', words: ['advice', 'should', 'early'] },
    ],
  },
  {
    title: 'A job interview', titleZh: '求职面试', level: 'B2', isRolePlay: true, about: /interview|\bjob\b|career|面试|求职|工作/i,
    steps: [
      { say: 'Thank you for coming. Could you tell me a little about yourself?', zh: '感谢您过来。能简单介绍一下自己吗？', model: 'I studied design and have worked for a small publisher for three years.', words: ['experience', 'graduate', 'currently'] },
      { say: 'What attracts you to this position?', zh: '这个职位吸引您的是什么？', model: 'I would like to take on more responsibility and work in a larger team.', words: ['position', 'responsibility', 'challenge'] },
      { say: 'Tell me about a time when something at work went wrong. What did you do?', zh: '请讲一次工作中出问题的经历。您是怎么做的？', model: 'We were about to miss a deadline, so I asked the client for two more days and explained why.', words: ['deadline', 'explain', 'client'] },
      { say: 'What would your colleagues say is your greatest weakness?', zh: '您的同事会说您最大的缺点是什么？', model: 'They would say that I find it hard to let others do things.', words: ['weakness', 'patient', 'improve'] },
      { say: 'Where do you see yourself in five years?', zh: '您希望五年后的自己是什么样？', model: 'I hope to be leading a project of my own by then.', words: ['lead', 'goal', 'develop'] },
      { say: 'What salary do you have in mind?', zh: '您期望的薪资是多少？', model: 'Given my experience, I would expect a little more than in my present job.', words: ['salary', 'expect', 'negotiate'] },
      { say: 'Do you have any questions for us?', zh: '您有什么问题想问我们吗？', model: 'Yes. How would you describe the atmosphere in the team?', words: ['atmosphere', 'training', 'flexible'] },
    ],
  },
  {
    title: 'Making a complaint', titleZh: '投诉', level: 'B2', isRolePlay: true, about: /complain|refund|broken|投诉|退款|退货/i,
    steps: [
      { say: 'Customer service, good afternoon. What can I do for you?', zh: '客服中心，下午好。有什么可以帮您？', model: 'I ordered a lamp last week, and it arrived broken.', words: ['complaint', 'damage', 'deliver'] },
      { say: 'I am sorry to hear that. Could you describe exactly what is wrong with it?', zh: '很抱歉。您能具体说说是什么问题吗？', model: 'The glass is cracked, and one of the screws is missing.', words: ['crack', 'missing', 'scratch'] },
      { say: 'Was the parcel itself damaged when you received it?', zh: '您收到时，包裹本身有损坏吗？', model: 'No, the box looked perfectly all right from the outside.', words: ['package', 'outside', 'notice'] },
      { say: 'I could send you a new one, but it would take three weeks. Would you accept that?', zh: '我可以给您寄一个新的，不过要三周。您能接受吗？', model: 'I am afraid that is too long. I would rather have my money back.', words: ['refund', 'replace', 'unacceptable'] },
      { say: 'Normally we do not pay for returns. What do you think would be fair?', zh: '通常退货的运费不由我们承担。您觉得怎样才公平？', model: 'Since it was not my fault, I expect you to pay for the postage.', words: ['fault', 'fair', 'expect'] },
      { say: 'Very well, we will cover the costs. How would you like to be informed?', zh: '好的，费用由我们承担。您希望我们怎样通知您？', model: 'Please send me a confirmation by e-mail.', words: ['inform', 'confirm', 'email'] },
    ],
  },
  {
    title: 'Phones and screens', titleZh: '手机与屏幕', level: 'B2', about: /phone|internet|social media|screen|\bapps?\b|手机|网络|屏幕/i,
    steps: [
      { say: 'How would a day without your phone be for you?', zh: '一天没有手机，对你来说会怎样？', model: 'At first I would be nervous, but then I might enjoy the silence.', words: ['nervous', 'silence', 'miss'] },
      { say: 'What do you use it for most, and is that time well spent?', zh: '你用手机做什么最多？这些时间花得值吗？', model: 'Mostly for short videos, and honestly, I hardly remember any of them.', words: ['waste', 'hardly', 'mostly'] },
      { say: 'At what age should children get a phone of their own?', zh: '孩子几岁可以有自己的手机？', model: 'Not before they are twelve, unless they have a long way to school.', words: ['unless', 'allow', 'responsible'] },
      { say: 'Have phones brought your family closer together or further apart?', zh: '手机让你和家人更近了，还是更远了？', model: 'Both. We talk more often, but we listen less at dinner.', words: ['contact', 'distance', 'attention'] },
      { say: 'If you could change one thing about the internet, what would it be?', zh: '如果能改变互联网的一件事，你会改变什么？', model: 'I would make it harder to spread rumours.', words: ['rumour', 'privacy', 'spread'] },
    ],
  },
  {
    title: 'City or countryside', titleZh: '城市还是乡村', level: 'B2', about: /countryside|village|big city|\brent\b|乡村|农村|大城市/i,
    steps: [
      { say: 'Could you imagine living in a village? Why, or why not?', zh: '你能想象住在村子里吗？为什么？', model: 'Only if there were a fast train, since I would miss my friends.', words: ['imagine', 'countryside', 'remote'] },
      { say: 'What is the greatest drawback of living in a big city?', zh: '住在大城市最大的缺点是什么？', model: 'Rents are so high that people have to live far from their work.', words: ['disadvantage', 'rent', 'crowded'] },
      { say: 'Many young people move to the cities. What happens to the places they leave?', zh: '很多年轻人搬到城市。他们离开的地方会怎么样？', model: 'Schools close, and old people are left on their own.', words: ['generation', 'shrink', 'elderly'] },
      { say: 'What could a government do about that?', zh: '政府对此可以做些什么？', model: 'It could support companies that let people work from home.', words: ['support', 'government', 'encourage'] },
      { say: 'Where do you hope to live when you are old?', zh: '你希望老了以后住在哪里？', model: 'In a small town with a hospital and a good bakery.', words: ['retire', 'peaceful', 'convenient'] },
    ],
  },
]

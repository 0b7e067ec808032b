import type { Talk } from '../Talk'

/** A1 and A2: short questions about one's own life, and scenes of everyday life. */
// biome-ignore format: a table
export const beginners: readonly Talk[] = [
  {
    title: 'Nice to meet you', titleZh: '认识新朋友', level: 'A1', about: /nice to meet|introduc|认识|自我介绍/i,
    steps: [
      { say: 'How are you today?', zh: '你今天怎么样？', model: 'I am a little tired, but I am happy.', words: ['tired', 'happy', 'busy'] },
      { say: 'Where do you live?', zh: '你住在哪里？', model: 'I live in a small city near the sea.', words: ['city', 'village', 'near'], told: /\bi(?:'m| am)? (?:live|living) in\b/i },
      { say: 'What do you do? Do you work, or do you go to school?', zh: '你是做什么的？上班还是上学？', model: 'I work in a shop.', words: ['work', 'student', 'office'], told: /\bi(?:'m| am) an? (?:\w+ )?(?:student|nurse|cook|\w+(?:er|or|ist|ian))\b|\bi (?:work|study)\b/i },
      { say: 'What do you like to do in your free time?', zh: '你空闲时喜欢做什么？', model: 'I like to play basketball with my friends.', words: ['play', 'read', 'music'], told: /\bin my (?:free|spare) time\b|\bi (?:like|love|enjoy) (?:to|\w+ing)\b/i },
      { say: 'Why are you learning English?', zh: '你为什么学英语？', model: 'I want to travel to other countries.', words: ['travel', 'job', 'friend'], told: /\blearn(?:ing)? english (?:because|to|for)\b/i },
      { say: 'What do you want to ask me? Write one question.', zh: '你想问我什么？写一个问题吧。', model: 'What is your name?', words: ['who', 'where', 'when'] },
    ],
  },
  {
    title: 'My family', titleZh: '我的家人', level: 'A1', about: /family|parents|brother|sister|家人|家庭/i,
    steps: [
      { say: 'How many people are there in your family?', zh: '你家有几口人？', model: 'There are four people in my family.', words: ['parent', 'brother', 'sister'] },
      { say: 'Who in your family do you talk to most?', zh: '家里你和谁说话最多？', model: 'I talk to my mother most. She calls me every evening.', words: ['mother', 'father', 'call'] },
      { say: 'What does he or she look like?', zh: '这个人长什么样？', model: 'She is tall and has short black hair.', words: ['tall', 'hair', 'glasses'] },
      { say: 'What do you do together at the weekend?', zh: '周末你们一起做什么？', model: 'We cook dinner and watch a film.', words: ['cook', 'together', 'film'] },
      { say: 'Who cooks best at home?', zh: '家里谁做饭最好吃？', model: 'My grandfather makes the best noodles.', words: ['noodle', 'soup', 'best'] },
    ],
  },
  {
    title: 'My day', titleZh: '我的一天', level: 'A1', about: /my day|daily|routine|morning|一天|作息/i,
    steps: [
      { say: 'What time do you get up?', zh: '你几点起床？', model: 'I get up at half past six.', words: ['get up', 'early', 'late'] },
      { say: 'What do you have for breakfast?', zh: '你早餐吃什么？', model: 'I have an egg and a cup of warm milk.', words: ['egg', 'bread', 'milk'], told: /\bfor breakfast\b/i },
      { say: 'How do you get to work or school?', zh: '你怎么去上班或上学？', model: 'I take the bus. It takes twenty minutes.', words: ['bus', 'bike', 'walk'], told: /\b(?:by|take the|took the) (?:bus|subway|metro|underground|bike|car|train)\b/i },
      { say: 'What is the best part of your day?', zh: '一天里你最喜欢哪个时候？', model: 'I like the evening, because I can read then.', words: ['evening', 'quiet', 'rest'] },
      { say: 'What do you do before you go to bed?', zh: '睡觉前你做什么？', model: 'I wash my face and listen to music.', words: ['wash', 'listen', 'phone'] },
    ],
  },
  {
    title: 'Food I like', titleZh: '我喜欢的食物', level: 'A1', about: /food|\beat|hungry|cook|吃|食物|美食/i,
    steps: [
      { say: 'What is your favourite food?', zh: '你最喜欢吃什么？', model: 'My favourite food is dumplings.', words: ['rice', 'noodle', 'dumpling'] },
      { say: 'What does it taste like?', zh: '它是什么味道？', model: 'It is hot and a little sour.', words: ['sweet', 'salty', 'spicy'] },
      { say: 'Where do you usually eat it?', zh: '你通常在哪里吃？', model: 'I eat it in a small restaurant near my home.', words: ['restaurant', 'home', 'usually'] },
      { say: 'What can you cook?', zh: '你会做什么菜？', model: 'I can cook eggs with tomatoes.', words: ['tomato', 'vegetable', 'fry'] },
      { say: 'Is there any food that you never eat? Why?', zh: '有什么东西你从来不吃吗？为什么？', model: 'I never eat fish, because I do not like the smell.', words: ['never', 'smell', 'fish'] },
    ],
  },
  {
    title: 'In a café', titleZh: '在咖啡馆', level: 'A2', isRolePlay: true, about: /caf[eé]|coffee|restaurant|\border\b|咖啡|点餐|餐厅/i,
    steps: [
      { say: 'Good morning! What would you like to drink?', zh: '早上好！您想喝点什么？', model: 'I would like a cup of tea, please.', words: ['coffee', 'tea', 'juice'] },
      { say: 'Green tea or black tea? And would you like milk with it?', zh: '绿茶还是红茶？要加牛奶吗？', model: 'Black tea with a little milk, please.', words: ['milk', 'sugar', 'without'], when: /\btea\b/i },
      { say: 'Sure. Small or large?', zh: '好的。小杯还是大杯？', model: 'A large one, please.', words: ['small', 'large'], when: /coffee|latte|cappuccino|espresso/i },
      { say: 'Would you like something to eat as well?', zh: '还要吃点什么吗？', model: 'Yes. What do you recommend?', words: ['recommend', 'cake', 'sandwich'] },
      { say: 'The apple cake is fresh today. Shall I bring you a piece?', zh: '今天的苹果蛋糕很新鲜。给您来一块好吗？', model: 'Yes, that sounds good.', words: ['piece', 'fresh'], when: /recommend|what do you have|\?/i },
      { say: 'Would you like to have it here, or shall I pack it for you?', zh: '在这里用，还是给您打包？', model: 'I will have it here, thank you.', words: ['here', 'pack'] },
      { say: 'That is six pounds, please. Are you paying by card or in cash?', zh: '一共六英镑。刷卡还是付现金？', model: 'Can I pay by card?', words: ['card', 'cash', 'change'] },
      { say: 'Thank you! Would you like a receipt?', zh: '谢谢！您需要小票吗？', model: 'No, thank you. Have a nice day!', words: ['receipt'] },
    ],
  },
  {
    title: 'Buying clothes', titleZh: '买衣服', level: 'A2', isRolePlay: true, about: /clothes|shopping|buy|shirt|买|购物|衣服/i,
    steps: [
      { say: 'Hello! Can I help you, or are you just looking?', zh: '您好！需要帮忙吗，还是随便看看？', model: 'I am looking for a warm jacket.', words: ['jacket', 'shirt', 'shoe'] },
      { say: 'What size do you take?', zh: '您穿多大码？', model: 'I usually take a medium.', words: ['size', 'medium', 'large'] },
      { say: 'We have it in blue, grey and red. Which colour would you like?', zh: '我们有蓝色、灰色和红色。您想要哪种颜色？', model: 'Can I see the blue one?', words: ['colour', 'dark', 'light'] },
      { say: 'The fitting room is over there. Does it fit?', zh: '试衣间在那边。合身吗？', model: 'It is too tight. Do you have a larger one?', words: ['tight', 'loose', 'fit'] },
      { say: 'Here is a larger one. How does it feel?', zh: '这件大一些。感觉怎么样？', model: 'Much better. How much is it?', words: ['comfortable', 'price'], when: /tight|small|larger|bigger|short/i },
      { say: 'It is forty-five pounds. You can bring it back within two weeks. Would you like to take it?', zh: '四十五英镑，两周内可以退。您要这件吗？', model: 'It is a little expensive, but I will take it.', words: ['expensive', 'cheap', 'take'] },
      { say: 'Do you need a bag?', zh: '您需要袋子吗？', model: 'No, thanks. I have one with me.', words: ['bag'] },
    ],
  },
  {
    title: 'Asking the way', titleZh: '问路', level: 'A2', isRolePlay: true, about: /\bthe way\b|direction|\blost\b|问路|迷路/i,
    steps: [
      { say: 'You look lost. Where do you want to go?', zh: '你好像迷路了。你想去哪里？', model: 'Excuse me, how do I get to the station?', words: ['station', 'museum', 'hotel'] },
      { say: 'It is about two kilometres from here. Do you want to walk or take the bus?', zh: '离这里大约两公里。你想走路还是坐公交？', model: 'I would rather walk. How long does it take?', words: ['walk', 'bus', 'rather'] },
      { say: 'The bus stop is behind the bank. Take number five. Do you have a ticket?', zh: '公交站在银行后面，坐五路车。你有票吗？', model: 'No. Where can I buy one?', words: ['ticket', 'stop'], when: /\bbus\b/i },
      { say: 'Go straight on, turn left at the bridge, and you will see it on the right. Can you say that back to me?', zh: '直走，到桥那里左转，它就在右边。你能重复一遍吗？', model: 'I go straight on, turn left at the bridge, and it is on the right.', words: ['straight', 'turn', 'bridge'] },
      { say: 'Is this your first time in our city?', zh: '这是你第一次来我们这座城市吗？', model: 'Yes, I arrived yesterday.', words: ['arrive', 'first'] },
    ],
  },
  {
    title: 'Last weekend', titleZh: '上个周末', level: 'A2', about: /weekend|saturday|sunday|周末/i,
    steps: [
      { say: 'What did you do last weekend?', zh: '你上个周末做了什么？', model: 'I visited an old friend on Saturday.', words: ['visit', 'stay', 'clean'] },
      { say: 'Who were you with?', zh: '你和谁在一起？', model: 'I was with my cousin. We had lunch together.', words: ['alone', 'cousin', 'together'], told: /\bwith my (?:friend|family|wife|husband|parent|mother|father|cousin|colleague|classmate|boyfriend|girlfriend)/i },
      { say: 'What was the weather like?', zh: '天气怎么样？', model: 'It rained all day, so we stayed inside.', words: ['rain', 'sunny', 'cold'], told: /\b(?:rain|rainy|rained|sunny|snowed|windy|cloudy)\b/i },
      { say: 'What was the best moment?', zh: '最开心的是哪一刻？', model: 'The best moment was when we sang old songs.', words: ['moment', 'laugh', 'enjoy'] },
      { say: 'What are you going to do next weekend?', zh: '下个周末你打算做什么？', model: 'I am going to clean my room and go swimming.', words: ['plan', 'swim', 'relax'] },
    ],
  },
  {
    title: 'The place where I live', titleZh: '我住的地方', level: 'A2', about: /home ?town|neighbou?r|my city|where i live|家乡|城市/i,
    steps: [
      { say: 'What can you see from your window?', zh: '从你的窗户能看到什么？', model: 'I can see a park with a small lake.', words: ['park', 'building', 'street'] },
      { say: 'What is your town famous for?', zh: '你们那里因什么出名？', model: 'It is famous for its old temple.', words: ['famous', 'temple', 'mountain'] },
      { say: 'Where do people meet there in the evening?', zh: '晚上人们在哪里见面？', model: 'Many people dance in the square.', words: ['square', 'dance', 'market'] },
      { say: 'What has changed there in the last few years?', zh: '最近几年那里有什么变化？', model: 'There are more cars and a new underground line.', words: ['change', 'new', 'noisy'] },
      { say: 'If a friend comes to visit, what will you show them first?', zh: '如果有朋友来玩，你会先带他们看什么？', model: 'First I will show them the night market.', words: ['show', 'first', 'market'] },
    ],
  },
]

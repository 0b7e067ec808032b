import { Markdown } from './Markdown'

const text = `## 今天的重点
**“run out”。**意思是用完。Two words,
on two lines: \`run\` and *out*.

- We ran out of milk.
- 牛奶~~没有。~~喝完了。

| Base form | Past |
|---|---|
| run | ran |

> <b>HTML</b> stays text.`

export const specimens = { Markdown: () => <Markdown text={text} /> }

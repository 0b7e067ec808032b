import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { Markdown } from './Markdown'

test.each([
  ['`n.` 苹果\n`v.` **走。**然后', '<p><code>n.</code> 苹果\n<code>v.</code> <strong>走。</strong>然后</p>'],
  ['2. go\n3. ~~gone~~', '<ol start="2"><li><p>go</p></li><li><p><del>gone</del></p></li></ol>'],
  ['<img src=x onerror=alert(1)>', '&lt;img src=x onerror=alert(1)&gt;'],
  ['[bad](javascript:alert(1)) ![pie](https://example.com/pie.png)', '<p><span>bad</span> pie</p>'],
])('%j is drawn as %s', (text, html) => {
  const drawn = renderToStaticMarkup(createElement(Markdown, { text }))
  expect(drawn.replace(/^<div .*?>|<\/div>$/g, '')).toBe(html)
})

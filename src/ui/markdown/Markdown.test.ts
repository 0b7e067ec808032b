/*
 * Covers the three uses of the parser: drawing to HTML, reading a text while it grows, and copying
 * as plain text.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { GrowingMarkdown, parseMarkdown } from './GrowingMarkdown'
import { Markdown } from './Markdown'
import { markdownToPlainText } from './markdownToPlainText'

// The last two rows pin down that HTML is drawn as text, and that without `drawLink` a link keeps
// its label but loses its address.
test.each([
  ['`n.` 苹果\n`v.` **走。**然后', '<p><code>n.</code> 苹果\n<code>v.</code> <strong>走。</strong>然后</p>'],
  ['2. go\n3. ~~gone~~', '<ol start="2"><li><p>go</p></li><li><p><del>gone</del></p></li></ol>'],
  ['<img src=x onerror=alert(1)>', '&lt;img src=x onerror=alert(1)&gt;'],
  ['[bad](javascript:alert(1)) ![pie](https://example.com/pie.png)', '<p><span>bad</span> pie</p>'],
])('%j is drawn as %s', (text, html) => {
  const drawn = renderToStaticMarkup(createElement(Markdown, { text }))
  // Drops the divs around the text and its sections, leaving the blocks to compare.
  expect(drawn.replace(/<\/?div.*?>/g, '')).toBe(html)
})

test('a text that grows reads the same as a whole one, and its finished blocks stay the same objects', () => {
  const text = '# Plan\n\nGo **home**.\nThen rest.\n\n- one\n- two\n\n1. Last\n\n| a | b |\n|---|---|\n| c | d |'
  const growing = new GrowingMarkdown()
  // Positions must be left out: the growing reader parses only the rest, so its offsets count from
  // there.
  const withoutPlaces = (nodes: readonly object[]) =>
    JSON.stringify(nodes, (name, value) => (name === 'position' ? undefined : value))
  let before = growing.read('')
  for (let end = 1; end <= text.length; end++) {
    const nodes = growing.read(text.slice(0, end))
    expect(withoutPlaces(nodes), text.slice(0, end)).toBe(withoutPlaces(parseMarkdown(text.slice(0, end))))
    // With no block added, only the last may have been read anew. The first must be the very same
    // object, since `Markdown` compares blocks by identity to skip drawing.
    if (nodes.length > 2 && nodes.length === before.length) expect(nodes[0]).toBe(before[0])
    before = nodes
  }
})

test.each([
  ['# Tip\n\nGo **home**.', 'Tip\nGo home.'],
  ['- one\n- `two` ![pie](https://example.com/pie.png)', 'one\n\ntwo pie'],
])('%j is copied as %j', (text, plain) => {
  expect(markdownToPlainText(text)).toBe(plain)
})

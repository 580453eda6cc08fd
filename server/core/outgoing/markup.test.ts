/*
 * Pins down how markup is turned into strings: what is escaped, what is left out and which cells
 * are aligned. Each test builds content with the helpers and compares what `markupOf` returns.
 */
import { expect, it } from 'vitest'
import { facts, heading, html, lines, markupOf, paragraph, richText, table } from './markup.ts'

const attack = `"'><img src=x onerror=alert(1)>&`

it('escapes every text, wherever it stands', () => {
  const made = markupOf(
    attack,
    heading(attack),
    paragraph(lines([attack, [attack]])),
    facts([[attack, attack]]),
    table([attack], [[attack, each => each, { foot: attack }]]),
    table([], [], attack),
    html`<button data-a1="${attack}"></button>`,
  )
  expect(made).not.toContain('<img')
  // Eleven places take the text, three of them the first table's title, cell and foot, so
  // splitting at its escaped form leaves twelve pieces.
  expect(made.split('&quot;&#39;&gt;&lt;img src=x onerror=alert(1)&gt;&amp;')).toHaveLength(12)
})

it('escapes nothing twice, and writes a zero but not what is missing', () => {
  expect(markupOf(paragraph(html`<b>${'&'}</b>`, richText('<i>a</i>'), 0, false, undefined))).toBe(
    '<p><b>&amp;</b><i>a</i>0</p>',
  )
})

// One numeric cell, here the length 4, aligns its whole column; a missing foot becomes an empty
// cell.
it('sets numbers to the right, from head to foot', () => {
  const made = table(
    ['Diya'],
    [
      ['Name', name => name],
      ['Letters', name => name.length, { foot: 4 }],
    ],
  )
  expect(markupOf(made)).toBe(
    '<table><thead><tr><th>Name</th><th align="right">Letters</th></tr></thead>' +
      '<tbody><tr><td>Diya</td><td align="right">4</td></tr></tbody>' +
      '<tfoot><tr><th></th><th align="right">4</th></tr></tfoot></table>',
  )
})

it('keeps the lines and signs of what was typed, in a plain field and in a rich one', () => {
  expect(markupOf('a<b\nc', richText('\n<name>\nd'), richText('<p>e</p>\n'))).toBe(
    'a&lt;b<br>c<br>&lt;name><br>d<p>e</p>\n',
  )
})

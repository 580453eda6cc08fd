// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { clean } from './clean.ts'
import { tidyPasted } from './rich/markup.ts'

// An address that begins with `//` names another host although it has no scheme. Inside a link the
// replacement is a span, since links can't be nested. A film is replaced even if only its poster
// stands elsewhere.
test.each([
  ['<img src="/files/a/leaf.png">', '<img src="/files/a/leaf.png">'],
  [
    '<p><img src="https://evil.example/now.png">Hi</p>',
    '<p><a href="https://evil.example/now.png" target="_blank" rel="noopener noreferrer">Picture at evil.example</a>Hi</p>',
  ],
  ['<a href="/x"><img src="//evil.example/now.png"></a>', '<a href="/x"><span>Picture at evil.example</span></a>'],
  ['<video controls=""><source src="https://evil.example/a.mp4"></video>', /^<a .*>Film at evil.example<\/a>$/],
  ['<video src="/files/a/b.mp4" poster="https://evil.example/now.png"></video>', /^<a .*>Film at evil.example<\/a>$/],
])('nobody can exchange what was published: %s', (written, shown) => {
  // The patterns leave the link's attributes open, while the plain strings must match exactly.
  expect(clean(written)).toEqual(typeof shown === 'string' ? shown : expect.stringMatching(shown))
})

test('of a pasted page the school’s own pictures come along, and no others', () => {
  const own = `<img src="${location.origin}/files/a/leaf.png">`
  const { html, left } = tidyPasted(`<p>Leaf ${own}<img src="https://elsewhere.example/leaf.png"></p>`)
  // One picture is still in the markup, and `left` counts the other.
  expect([html.match(/<img/g)?.length, left]).toEqual([1, 1])
})

// @vitest-environment jsdom
import { render } from 'preact'
import { expect, test } from 'vitest'
import { Typed } from './Typed.tsx'

// Closing full stops and brackets must stay outside the links. The expected addresses are what
// `href` reports, so a bare host gains a final slash.
test.each([
  ['The form is at https://school.example/trip?day=2. Please hurry!', ['https://school.example/trip?day=2']],
  [
    'See (www.school.example) or <https://maps.example/a_b/>',
    ['https://www.school.example/', 'https://maps.example/a_b/'],
  ],
  ['Write <your name> & "<b>"\nto us, not to javascript:alert(1)', []],
])('%s', (text, links) => {
  const page = document.createElement('div')
  render(<Typed of={text} />, page)
  // The text must survive whole, with typed tags shown as characters.
  expect(page.textContent).toBe(text)
  expect([...page.querySelectorAll('a')].map(link => link.href)).toEqual(links)
})

/*
 * Tests the text editor by what it stores as HTML after typing, pasting, dropping and editing
 * markup. The tests share one page, opened once, so those that write a message empty it first by
 * startAnew. The helper give builds clipboard and drop events inside the page; stored reads the
 * markup that the editor would save.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { journey } from './school.ts'

const { workshop } = journey()

let page: Page
beforeAll(async () => {
  page = await workshop('text')
  await message().waitFor()
})

/**
 * Asks for the exact name, because “Message Markup” would match as well.
 */
const message = () => page.getByRole('textbox', { name: 'Message', exact: true })
const stored = () => page.getByLabel('Stored message').textContent()

/**
 * Empties the message by keys, as a person would, so that the editor itself takes the change in.
 */
async function startAnew() {
  await message().focus()
  await page.keyboard.press('Control+A')
  await page.keyboard.press('Delete')
}

/** What comes from elsewhere, by the clipboard or by dropping it. */
const give = (how: 'paste' | 'drop', { html = '', files = [] as string[] }) =>
  message().evaluate(
    async (element, { how, html, files }) => {
      const data = new DataTransfer()
      if (html) data.setData('text/html', html)
      // A real clipboard carries a plain form beside the HTML. Its words differ, so a test would
      // notice if the editor took that one.
      if (html) data.setData('text/plain', 'the same without its looks')
      for (const name of files) {
        // The broken file calls itself a PNG but holds one letter, so that neither its name nor
        // its type gives it away. The others are fetched from the page's own server.
        const content = name === 'broken.png' ? 'x' : await (await fetch(`/${name}`)).blob()
        data.items.add(new File([content], name, { type: 'image/png' }))
      }
      const { x, y } = element.getBoundingClientRect()
      // The point lies 20 pixels inside the text, as a drop needs a place to land. Browsers insert
      // nothing by themselves for events made by a script, so what appears is the editor's work.
      const event = { bubbles: true, cancelable: true, clientX: x + 20, clientY: y + 20 }
      element.dispatchEvent(
        how === 'paste'
          ? new ClipboardEvent(how, { ...event, clipboardData: data })
          : new DragEvent(how, { ...event, dataTransfer: data }),
      )
    },
    { how, html, files },
  )

test('a text is written and formatted without a mouse, and comes back as it was stored', async () => {
  await startAnew()
  await page.keyboard.type('Sports day')
  await page.keyboard.press('Shift+Home')
  // The toolbar is one stop before the text; arrows lead to its tools.
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Enter')
  await page.keyboard.press('End')
  // The first Enter ends the heading line and the second leaves an empty paragraph, which has to
  // be stored as <p><br></p> before the list.
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Bulleted list' }).click()
  await page.keyboard.type('see ')
  await page.keyboard.press('Shift+Tab')
  // Five steps to the right lead from the first tool to the one for links.
  for (let i = 0; i < 5; i++) await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  // What is being typed into a dialog outlives a hasty Escape, and another.
  await page.locator('dialog input:focus').waitFor()
  await page.keyboard.type('school.')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await page.getByLabel('Address').press('End')
  await page.keyboard.type('example/list')
  await page.keyboard.press('Enter')
  const html =
    '<p><strong>Sports day</strong></p><p><br></p><ul><li><p>see <a target="_blank" rel="noopener noreferrer" ' +
    'href="https://school.example/list">school.example/list</a></p></li></ul>'
  expect(await stored()).toBe(html)

  await page.getByRole('button', { name: 'Open again' }).click()
  await message().press('Control+End')
  // A letter typed and removed makes the editor write its text out again. Equal markup then shows
  // that reading and writing undo each other.
  await page.keyboard.type('x')
  await page.keyboard.press('Backspace')
  expect(await stored()).toBe(html)
})

test('signs stay as they are typed or pasted', async () => {
  // Each line looks like a shorthand for emphasis, a list, code or a heading, which an editor
  // might turn into formatting.
  const lines = ['3 * 4 and 5 * 6', 'The __ sat on the __ mat', '- 5', '112. Find the area', '~~ `x` ~~', '# 1']
  await startAnew()
  for (const line of lines) {
    await page.keyboard.type(line)
    await page.keyboard.press('Enter')
  }
  // The paste goes into the empty paragraph after the last Enter. The space at the end of its
  // second line is not kept, so the eight expected paragraphs are the six lines and the first two
  // again.
  await give('paste', { html: `<p>${lines[0]}</p><p>${lines[1]} </p>` })
  const texts = [...lines, ...lines.slice(0, 2)].map(line => `<p>${line}</p>`)
  expect(await stored()).toBe(texts.join(''))
})

test('a text of another time keeps its looks when a word is added', async () => {
  await startAnew()
  await page.getByRole('button', { name: 'Markup' }).click()
  await page
    .getByRole('textbox', { name: 'Message Markup' })
    .fill(
      '<p align="center">the <font color="#ff0000">annual day</font></p><p><br></p>' +
        '<table><tr><td bgcolor="yellow" colspan="2">9:00</td></tr></table>' +
        '<img src="/bus.png" style="width: 50%; position: fixed" onerror="alert()">' +
        '<iframe src="//www.youtube.com/embed/abcdefghijk" width="400" height="300"></iframe>',
    )
  await page.getByRole('button', { name: 'Markup' }).click()
  // Leaving the markup puts the focus back into the message, at its beginning; so “To ” lands
  // before “the”.
  await page.waitForFunction(() => document.activeElement?.id === 'message')
  await page.keyboard.type('To ')
  // Old attributes come back as styles: align as text-align, font color as a span, bgcolor as
  // background-color. The picture keeps its width but loses its position and its onerror, and the
  // video moves to the host without cookies.
  expect(await stored()).toBe(
    '<p style="text-align: center;">To the <span style="color: rgb(255, 0, 0);">annual day</span></p><p><br></p>' +
      '<table><tbody><tr><td colspan="2" style="background-color: yellow;"><p>9:00</p></td></tr></tbody></table>' +
      '<p><img src="/bus.png" style="width: 50%;"></p>' +
      '<iframe width="400" height="300" src="https://www.youtube-nocookie.com/embed/abcdefghijk"></iframe>',
  )
})

test('what a word processor copies becomes clean markup, and what stays behind is said', async () => {
  // A list entry as Word writes it: an ordinary paragraph whose level stands in a style and whose
  // mark is a piece of text. The editor has to build the list from these.
  const entry = (level: number, mark: string, text: string) =>
    `<p class=MsoListParagraph style='text-indent:-18pt;mso-list:l0 level${level} lfo1'><![if !supportLists]><span
    style='font-family:Symbol'><span style='mso-list:Ignore'>${mark}<span style='font:7pt "Times New Roman"'>&nbsp;
    </span></span></span><![endif]>${text}<o:p></o:p></p>`
  await startAnew()
  await give('paste', {
    html: `<html><head><style>p.MsoNormal {margin:0}</style></head><body><!--StartFragment-->
      <p class=MsoNormal><b><span style='font-size:14pt;font-family:"Calibri",sans-serif;color:black'>Plan<o:p></o:p></span></b></p>
      ${entry(1, '1.', 'Read')}${entry(2, 'o', 'page <span style="color:red">12</span>')}${entry(1, '2.', 'Write')}
      <p><img src="file:///C:/picture.png"></p><!--EndFragment--></body></html>`,
  })
  // The mark 1. makes a numbered list, and o on level 2 a bulleted one inside the first entry.
  // Black and the font are dropped as mere defaults, while red stays because somebody chose it.
  expect(await stored()).toBe(
    '<p><strong>Plan</strong></p>' +
      '<ol><li><p>Read</p><ul><li><p>page <span style="color: red;">12</span></p></li></ul></li><li><p>Write</p></li></ol>',
  )
  // The picture's address points into the writer's own disk, where the page can't fetch it, so the
  // reader is told.
  await page.getByText('Pictures in the pasted text stayed behind.').waitFor()
})

test('of several pictures the first is taken, and one that cannot be stored changes nothing', async () => {
  await startAnew()
  await give('drop', { files: ['bus.png', 'class.png'] })
  await page.getByText('Only the first picture was taken.').waitFor()
  await message().getByRole('img').waitFor()
  const html = await stored()
  // The picture was stored on the server under its own name; the part between differs, so the
  // pattern leaves it open.
  expect(html).toMatch(/^<p><img src="\/files\/[^"]+\/bus.png"><\/p>$/)
  await give('paste', { files: ['broken.png'] })
  await page.getByRole('dialog').getByText('broken.png is no picture').waitFor()
  await page.getByRole('button', { name: 'OK' }).click()
  // The failed picture must leave no trace, not even an empty paragraph.
  expect(await stored()).toBe(html)
})

test('a text from outside takes the place of another, never of typing', async () => {
  const note = page.getByRole('textbox', { name: 'Note', exact: true })
  const another = page.getByRole('button', { name: 'Another text arrives' })
  await another.click()
  await note.getByText('Text 0').waitFor()
  await note.press('End')
  await page.keyboard.type(' and mine')
  await another.click()
  // The first arrival filled the note; the second finds typing in it and has to leave both parts
  // alone.
  expect(await note.textContent()).toBe('Text 0 and mine')
})

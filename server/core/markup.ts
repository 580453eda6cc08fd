/** Reports and mails in HTML. Every text that goes in is escaped; only what was made here counts as markup. */

class Markup {
  readonly #text: string
  constructor(text: string) {
    this.#text = text
  }
  toString() {
    return this.#text
  }
}

export type { Markup }

/** What isn't there leaves nothing. Dates and amounts are written first: `formatDay`, `formatAmount`. */
export type Content = Markup | string | number | false | null | undefined | readonly Content[]

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

function written(content: Content): string {
  if (content instanceof Markup) return String(content)
  if (Array.isArray(content)) return content.map(written).join('')
  return content === false ? '' : String(content ?? '').replace(/[&<>"']/g, sign => entities[sign]!)
}

/** html`<p>Dear ${name},</p>`. Values within a tag stand in quotes. */
export const html = (tags: TemplateStringsArray, ...values: Content[]) =>
  new Markup(tags.reduce((text, tag, index) => text + written(values[index - 1]) + tag))

/** The value of a `rich` field, which is markup already. It isn't cleaned here: that is for whoever shows it. */
export const richText = (markup: string | undefined) => new Markup(markup ?? '')

/** The text that a method answers with, or that a record keeps. */
export const markupOf = (...parts: Content[]) => written(parts)

export const heading = (content: Content) => html`<h3>${content}</h3>`
export const subheading = (content: Content) => html`<h4>${content}</h4>`
export const paragraph = (...content: Content[]) => html`<p>${content}</p>`

/** For what is misread when a line ends within it: a user name, a date. */
export const unbroken = (content: Content) => html`<span style="white-space:nowrap">${content}</span>`

/** One under the other. */
export const lines = (list: readonly Content[]) => html`${list.map((line, index) => [index > 0 && html`<br>`, line])}`

/** Labels with their values. */
export const facts = (list: readonly (readonly [label: string, value: Content])[]) =>
  html`<table><tbody>${list.map(([label, value]) => html`<tr><th>${label}</th><td>${value}</td></tr>`)}</tbody></table>`

export type Column<Row> = readonly [
  title: string,
  cell: (row: Row, index: number) => Content,
  /** Columns of numbers stand to the right by themselves; `right` is for those of written amounts. */
  more?: { foot?: Content; right?: boolean },
]

export function table<Row>(rows: readonly Row[], columns: readonly Column<Row>[], empty = 'No Data') {
  if (!rows.length) return paragraph(empty)
  const body = rows.map((row, index) => columns.map(([, cell]) => cell(row, index)))
  const sides = columns.map(
    ([, , more], at) => (more?.right ?? body.some(cells => typeof cells[at] === 'number')) && html` align="right"`,
  )
  const line = (tag: 'th' | 'td', cells: Content[]) =>
    html`<tr>${cells.map((cell, at) => html`<${tag}${sides[at]}>${cell}</${tag}>`)}</tr>`
  const titles = columns.map(([title]) => title)
  const feet = columns.map(([, , more]) => more?.foot)
  return html`<table>${[
    html`<thead>${line('th', titles)}</thead>`,
    html`<tbody>${body.map(cells => line('td', cells))}</tbody>`,
    feet.some(foot => foot !== undefined) && html`<tfoot>${line('th', feet)}</tfoot>`,
  ]}</table>`
}

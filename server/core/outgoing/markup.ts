import { type Content, html } from '../../../contract/markup.ts'

export * from '../../../contract/markup.ts'

/** What reports are made of. */

export const heading = (content: Content) => html`<h3>${content}</h3>`
export const subheading = (content: Content) => html`<h4>${content}</h4>`
export const paragraph = (...content: Content[]) => html`<p>${content}</p>`

/** For what is misread when a line ends within it: a user name, a date. */
export const unbroken = (content: Content) => html`<span style="white-space:nowrap">${content}</span>`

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
    html`<tr>${cells.map((cell, at) => html`<${tag}${cell !== undefined && sides[at]}>${cell}</${tag}>`)}</tr>`
  const titles = columns.map(([title]) => title)
  const feet = columns.map(([, , more]) => more?.foot)
  return html`<table>${[
    html`<thead>${line('th', titles)}</thead>`,
    html`<tbody>${body.map(cells => line('td', cells))}</tbody>`,
    feet.some(foot => foot !== undefined) && html`<tfoot>${line('th', feet)}</tfoot>`,
  ]}</table>`
}

/** HTML for reports and mails. A text that goes in is escaped and keeps its lines; only what was made here is markup. */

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

const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
  '\n': '<br>',
}

function written(content: Content): string {
  if (content instanceof Markup) return String(content)
  if (Array.isArray(content)) return content.map(written).join('')
  return content === false ? '' : String(content ?? '').replace(/[&<>"'\n]/g, sign => entities[sign]!)
}

/** html`<p>Dear ${name},</p>`. Values within a tag stand in quotes. */
export const html = (tags: TemplateStringsArray, ...values: Content[]) =>
  new Markup(tags.reduce((text, tag, index) => text + written(values[index - 1]) + tag))

/** An end tag, or one of those that need none. */
const hasTags = /<\/[a-z]|<(?:br|hr|img|p|li)(?:\s[^<>]*)?\/?>/i

/**
 * The value of a `rich` field. It isn't cleaned here: that is for whoever shows it. One without tags was typed into a plain
 * box or a sheet, and keeps its lines and its "<your name>".
 */
export const richText = (value = '') =>
  new Markup(hasTags.test(value) ? value : value.replace(/[<\n]/g, sign => entities[sign]!))

/** The text that a method answers with, or that a record keeps. */
export const markupOf = (...parts: Content[]) => written(parts)

/** One under the other. */
export const lines = (list: readonly Content[]) => html`${list.map((line, index) => [index > 0 && html`<br>`, line])}`

const signs: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: ' ' }

/** The words of a `rich` field, on one line. */
export const plainText = (value: string) =>
  String(richText(value))
    .replace(/<\/?(?:p|div|br|li|h\d|t[dh])\b[^<>]*>/gi, ' ')
    .replace(/<\/?[a-z][^<>]*>/gi, '')
    .replace(/&(amp|lt|gt|quot|#39|nbsp);/g, (_, name: string) => signs[name]!)
    .replace(/\s+/g, ' ')
    .trim()

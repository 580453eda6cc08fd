/** How values read in sentences, tables and sheets, and how words are found in them. */

export const yesOrNo = (flag: unknown) => (flag ? 'Yes' : 'No')

export const activity = (isActive: boolean | undefined) => (isActive ? 'Active' : 'Inactive')

/** "1 book", "2 books". */
export const counted = (count: number, one: string, many = `${one}s`) => `${count} ${count === 1 ? one : many}`

/** A person with the number that the school knows them by, where there is one. */
export const withId = (name = '', id = '', label = '') => (id ? `${name} (${label}${id})` : name)

const escaped = (text: string) => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

/** Finds a text as it stands there, in capitals or not: phones begin what people type with one. */
export const literally = (text: string) => new RegExp(escaped(text), 'i')

/** "José" as "Jose". In other scripts a mark makes another letter: it stays, in the same spelling on every device. */
export const unaccented = (text: string) =>
  /[^\0-\x7f]/.test(text)
    ? text
        .normalize('NFD')
        .replace(/(\p{Script=Latin})\p{M}+/gu, '$1')
        .normalize()
    : text

/** What may join the parts of a name, or nothing. Phones write an apostrophe of their own. */
const joints = "\\s'’‘ʼ`´-"

/** Finds it in unaccented texts, however its parts are joined: "5a" and "5 A" find 5-A, "D’Souza" and "dsouza" D'Souza. */
export const loosely = (text: string, atStart = false) => {
  const letters = Array.from(unaccented(text).replace(new RegExp(`[${joints}]`, 'g'), ''), escaped)
  return new RegExp((atStart ? `(?<![^${joints}])` : '') + letters.join(`[${joints}]*`), 'i')
}

/** Stands where something may exist that the reader isn't told. */
export const withheld = 'Withheld'

/**
 * Spreadsheet programs take a text that begins like a formula for one, and run it. An apostrophe keeps it a text;
 * numbers, also those of phones, are harmless as they are.
 */
export const formulaSafe = (text: string) =>
  /^[=+\-@\t\r]/.test(text) && !/^[+-]?[\d\s.,()]*$/.test(text) ? `'${text}` : text

/** A class's name where it stands alone: with its year, unless that is the running one. */
export const withOtherYear = (name: string, { year }: { year?: string }, running: string | undefined) =>
  year && running && year !== running ? `${name} (${year})` : name

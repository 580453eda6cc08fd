import { formatAmount, total } from './money.ts'
import { groupBy } from './sums.ts'
import { counted } from './words.ts'

/** What a press would do. It was worked out and taken back: people see it, and only then does it count. */
export interface Outlook<R = unknown> {
  /** What the method would answer. */
  result: R
  /** To whom something would go: a sign for each way to each person, so that the parts of one task add up. */
  told: readonly string[]
  /** Who would be charged more, or less. */
  owes: readonly Owing[]
  /** The same for as long as the same would happen. */
  mark: string
}

export interface Owing {
  /** The account: of a student, in one year. */
  account: string
  name: string
  year: string
  more: number
  /** What the office has to judge: charges of which no record tells whether they are for the same. */
  beside?: string
}

/** So begins the mark where what was charged before counts towards what comes beside it: each further press bears the decision. */
export const countingBefore = 'before:'

/** What the person has to decide first, in sentences. */
export const toDecide = ({ owes }: Pick<Outlook, 'owes'>) =>
  [...groupBy(owes, each => each.beside)].flatMap(([text, some]) => (text ? `${namesOf(some)}: ${text}` : []))

/** How a letter goes, and what people call some of them. */
const ways: Record<string, [one: string, many: string]> = {
  push: ['person is notified', 'people are notified'],
  mail: ['mail goes out', 'mails go out'],
  sms: ['text message goes out', 'text messages go out'],
  voice: ['voice call goes out', 'voice calls go out'],
}

/** What follows beside the records themselves, in sentences: what it costs whom, and who hears of it. */
export function consequencesIn({ told, owes }: Pick<Outlook, 'told' | 'owes'>): string[] {
  const owing = (word: string, some: readonly Owing[]) => {
    const sum = formatAmount(Math.abs(total(some, each => each.more)))
    return some.length
      ? [`${namesOf(some)} ${some.length > 1 ? 'owe' : 'owes'} ${sum} ${word} for ${yearsIn(some)}.`]
      : []
  }
  const going = Object.entries(ways).flatMap(([way, words]) => {
    const count = new Set(told.filter(sign => sign.startsWith(way))).size
    return count ? [`${counted(count, ...words)}.`] : []
  })
  return [
    ...owing(
      'more',
      owes.filter(each => each.more > 0),
    ),
    ...owing(
      'less',
      owes.filter(each => each.more < 0),
    ),
    ...going,
  ]
}

const namesOf = ([first, ...others]: readonly Owing[]) =>
  first!.name + (others.length ? ` and ${counted(others.length, 'other')}` : '')

const yearsIn = (owes: readonly Owing[]) => [...new Set(owes.map(each => each.year))].sort().join(' and ')

import { type PackedList, type PickEntry, unpack } from '../../../contract/setup/pickLists.ts'

type Values = Record<string, unknown>

interface Rule {
  /** The list from which the entry was chosen, and the field that holds the choice. */
  from: PackedList
  by: string
  /** Fields that belong to whoever is chosen, though the list doesn't know them. */
  own?: string[]
  /** What the list says under other names. */
  more?: (told: Record<string, string>, found: PickEntry) => Values
}

const rules: Record<string, Rule> = {
  studentList: {
    from: 'stdlist',
    by: 'studentID',
    own: ['pick', 'drop', 'code', 'loc', 'stopName', 'pickDropType'],
  },
  classTeacher: { from: 'teachlist', by: 'teacherID' },
  subList: { from: 'sublist', by: 'subId' },
  termList: { from: 'termlist', by: 'termId' },
  badgeList: { from: 'badgelist', by: 'badgeId' },
  busStop: {
    from: 'loclist',
    by: 'id',
    own: ['loc'],
    more: ({ location }, { label }) => ({ stopName: label, ...(location && { loc: pointAt(location) }) }),
  },
  house: { from: 'badgelist', by: 'badgeId', more: ({ desc }) => ({ badgeDesc: desc }) },
}

/** "18.52,73.86" as maps keep it: longitude first. */
const pointAt = (location: string) => ({ type: 'Point', coordinates: location.split(',').map(Number).reverse() })

/**
 * The lists within a class record and a student's house, with names and codes as the school's lists have them now. An
 * entry that is stored already stays as it is when its list no longer has it. A new one is refused then: nobody could
 * tell whom it means.
 */
export function completed(
  values: Values,
  stored: Values,
  pickList: (name: PackedList) => PickEntry[],
  school: string,
): Values {
  const complete = (name: string, entry: Values) => {
    const { from, by, own = [], more } = rules[name]!
    const chosen = entry[by]
    if (Object.values(entry).every(value => value == null || value === '')) return entry
    const before = [stored[name] ?? []].flat().find(each => (each as Values)[by] === chosen) as Values | undefined
    const found = pickList(from).find(each => each.value === chosen)
    if (!found && before) return { ...before, ...entry }
    if (!found) throw new Error(`${chosen ?? 'An entry without a choice'} is not in the school's list. Choose again.`)
    const told = unpack(from, found)
    const kept = Object.fromEntries(own.map(field => [field, before?.[field]]))
    return { ...entry, ...kept, _id: `${school}-${chosen}`, ...told, ...more?.(told, found) }
  }
  const next = Object.entries(values)
    .filter(([name, value]) => rules[name] && value)
    .map(([name, value]) => [
      name,
      Array.isArray(value)
        ? value.map(entry => complete(name, entry))
        : // Without its choice, what the list said of it goes too.
          (value as Values)[rules[name]!.by]
          ? complete(name, value as Values)
          : null,
    ])
  const { busStop, ...others } = Object.fromEntries(next)
  return { ...others, ...(busStop && { busStop: busStop.toSorted(byNumber) }) }
}

/** Stops along the road; those without a number come last. */
const byNumber = (a: Values, b: Values) => numberOf(a) - numberOf(b)
const numberOf = ({ stopNum }: Values) => (stopNum == null || stopNum === '' ? Number.MAX_VALUE : Number(stopNum))

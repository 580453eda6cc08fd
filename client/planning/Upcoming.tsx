/*
 * Lists the person's own entries for the coming days, grouped under a heading for each day. One
 * range serves both to gather the entries and to pick them through `beginning`; days without
 * entries get no heading.
 */
import { addDays, type Day, daysBetween, formatDay, today } from '../../contract/days.ts'
import { ldatetime } from '../core/school/helpers.ts'
import { _ } from '../core/texts/index.ts'
import { ScrollBox } from '../kit/ScrollBox.tsx'
import { beginning } from './feed.ts'
import { ownEntries } from './personal.ts'

/** What today and the next three days bring the signed-in person, day by day. */
export function Upcoming({ lessonColour }: { lessonColour: string }) {
  // On 30 March the range runs from 30 March to 2 April.
  const shown = { from: today(), to: addDays(today(), 3) }
  const entries = beginning(ownEntries(shown, lessonColour), shown)
  if (!entries.length) return <p class="text-base-content/70">{_('dash1_5', 'No events')}</p>
  // A Set keeps the order of first appearance, so the days follow the order of `entries` and are
  // not sorted here.
  const days = [...new Set(entries.map(each => each.from))]
  return (
    <ScrollBox label="The next days" class="grid max-h-80 gap-3 text-sm">
      {days.map(day => (
        <section key={day} class="grid gap-1">
          <h3 class="text-base-content/70">{named(day)}</h3>
          {entries
            .filter(each => each.from === day)
            .map(({ entry, time }, i) => (
              <p key={i} class="flex gap-3">
                <span class="w-16 shrink-0 text-right text-base-content/70">
                  {time ? ldatetime(entry.start) : 'all day'}
                </span>
                <span
                  class="wrap-anywhere border-(--entry,var(--color-primary)) border-l-4 pl-3"
                  style={{ '--entry': entry.backgroundColor }}
                >
                  {entry.title}
                </span>
              </p>
            ))}
        </section>
      ))}
    </ScrollBox>
  )
}

function named(day: Day) {
  // Today gives 0 and tomorrow 1, which index the two words. At 2 the array yields undefined, and
  // the day is written out, as in 'Friday, 7 March'.
  const away = daysBetween(today(), day)
  return ['Today', 'Tomorrow'][away] ?? formatDay(day, 'dddd, D MMMM')
}

/*
 * Lets the office edit the school's options, with one tab for each entry of optionGroups. The
 * record that SchoolPage hands over is laid over the values of onFromTheStart, shown through
 * SchoolFields, checked by refuse and written with School.update. A changed current year is held
 * back until nothing is left behind or the user has agreed to go on.
 */
import { SlidersHorizontal } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { onFromTheStart } from '../../../contract/setup/features.ts'
import type { School as SchoolRecord } from '../../../contract/setup/school.ts'
import { ownSite } from '../../core/school/ownSite.ts'
import { School } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { Tabs } from '../../kit/Tabs.tsx'
import { optionGroups } from './optionGroups.ts'
import { SchoolFields, SchoolPage } from './SchoolPage.tsx'

/** The school's switches, permissions and keys. */
export default function SchoolOptions() {
  return (
    <SchoolPage title="School Options" icon={SlidersHorizontal}>
      {of => <OptionForm of={of} />}
    </SchoolPage>
  )
}

/** Shows the office what it hasn't renewed, before that counts. */
async function mayBegin(schoolId: string, year: string) {
  // An empty answer lets the year begin without a question. Otherwise its lines are shown, and the
  // user's reply decides.
  const left = await call('leftBehind', schoolId, year)
  const lines = left.map(each => <p key={each}>{each}</p>)
  return (
    !left.length ||
    asking.sure(<div class="grid gap-2">{lines}</div>, `Yes, begin ${year}`, `The school year ${year}`)()
  )
}

function OptionForm({ of }: { of: SchoolRecord }) {
  // The record is spread last, so its own values win and onFromTheStart fills only the fields that
  // it lacks.
  const shown = useMemo(() => ({ ...onFromTheStart, ...of }), [of])
  return (
    <SchoolFields
      of={shown}
      fields={Object.assign({}, ...Object.values(optionGroups))}
      arrange={part => (
        <Tabs tabs={Object.entries(optionGroups).map(([tab, groups]) => [tab, () => Object.keys(groups).map(part)])} />
      )}
      refuse={({ currYear, ...site }) => {
        // Exactly four digits: "2025" passes, while "25" and "2025-26" are refused.
        if (!/^\d{4}$/.test(currYear)) return { currYear: 'The year must have four digits!' }
        if (site.ownUrl && !ownSite(site)) return { ownUrlLink: 'Enter the address of the website.' }
      }}
      save={async (change, { _id, currYear }) => {
        // With no year in the change, or the same one as before, nothing is asked. Returning false
        // leaves before the update is made.
        const year = change.set?.currYear
        if (year && year !== currYear && !(await mayBegin(_id, year))) return false
        // Hands over the record as it came, not `shown`, whose filled-in values the record itself
        // doesn't hold.
        await School.update(_id, change, of)
      }}
    />
  )
}

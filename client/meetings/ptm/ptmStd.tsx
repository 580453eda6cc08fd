/*
 * Lets the user choose a student from a list fetched for the school and shows that student's
 * parent-teacher meetings through PtmHistory. The choice is kept in a signal outside the
 * component.
 */
import { computed, signal } from '@preact/signals'
import { Users } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { account } from '../../core/service/connection.ts'
import { Chooser } from '../../kit/form/Chooser.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Shown, ToChoose } from '../../kit/states.tsx'
import { PtmHistory } from './PtmHistory.tsx'

/** The choice outlives the screen, but not the person's work in this school. */
const lookUp = computed(() => ({ of: [account.value, state.school], chosen: signal<string | undefined>(undefined) }))

/** The office looks up any student's meetings. */
export default function PtmStd() {
  const lists = useAnswer('getDataTracking', state.school)
  // The same signal comes back until the account or the school changes; then lookUp makes a new
  // one and the choice is empty again.
  const { chosen } = lookUp.value
  // An option's value holds key and name in one string: 'S7|Ann' gives 'S7' and 'Ann'. Without a
  // choice key is undefined and the hint shows.
  const [key, name] = chosen.value?.split('|') ?? []
  return (
    <Page title="PTM Student Details Query" icon={Users}>
      <Shown of={lists}>
        {({ std }) => (
          <Card>
            <Chooser
              label="Select Student"
              options={std}
              value={chosen.value}
              onValue={next => (chosen.value = next)}
            />
          </Card>
        )}
      </Shown>
      {key ? (
        <>
          <h2 class="font-semibold">
            Details for {key} - {name}
          </h2>
          <PtmHistory student={key} />
        </>
      ) : (
        <ToChoose>Choose a student to see the meetings.</ToChoose>
      )}
    </Page>
  )
}

/*
 * Lets the user choose a class through `useClassChooser` and then shows the check-ups. As long as
 * `chosen` is falsy, the add button is left out and a hint takes the place of the list, all within
 * `Arrived`, which is given `asked`.
 */
import { HeartPulse } from 'lucide-preact'
import { _ } from '../../core/texts/index.ts'
import { useClassChooser } from '../../kit/ClassChooser.tsx'
import { Page } from '../../kit/Page.tsx'
import { Arrived, ToChoose } from '../../kit/states.tsx'
import { AddCheckUp, CheckUpList } from './CheckUpList.tsx'

/** The check-ups of any class, for the infirmary. */
export default function InfirmTests() {
  const { asked, chooser, chosen } = useClassChooser()
  return (
    <Page title={_('MedicalShow_5', 'Medical Test Info')} icon={HeartPulse} actions={chosen && <AddCheckUp />}>
      {chooser}
      <Arrived of={asked}>
        {chosen ? <CheckUpList /> : <ToChoose>Choose a class to see its check-ups.</ToChoose>}
      </Arrived>
    </Page>
  )
}

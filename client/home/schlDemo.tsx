/*
 * Hands the school in context to the shared Demography view, with teachers as its leaders, and
 * adds only the frame and title.
 */
import { MapPinned } from 'lucide-preact'
import { state } from '../core/person/state.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { Demography } from './Demography.tsx'

export default function SchlDemo() {
  return (
    <Page title={_('schlDemo_0', 'School Demography')} icon={MapPinned}>
      <Demography of={state.school} leaders={_('schlDemo_2', 'Teachers')} height="h-100" />
    </Page>
  )
}

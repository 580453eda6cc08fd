/*
 * Shows the demography of the class in context. The title waits for the class record to have its
 * heading, while Demography gets the id from state at once.
 */
import { MapPinned } from 'lucide-preact'
import { state } from '../core/person/state.ts'
import { useClass } from '../core/school/classInContext.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { Demography } from './Demography.tsx'

export default function ClsDemo() {
  return (
    <Page title={`${useClass().heading} ${_('clsDemo_1', 'Class Demography')}`} icon={MapPinned}>
      <Demography of={state.class} leaders={_('clsDemo_3', 'Class Teacher')} height="h-75" />
    </Page>
  )
}

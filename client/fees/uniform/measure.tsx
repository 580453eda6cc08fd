/*
 * Shows one student's measurements in the side panel, keyed by studentKey so that a change of
 * student mounts a fresh form and carries no half-entered values over.
 */
import type { ComponentProps } from 'preact'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { Measures } from './Measures.tsx'

/** One student's measurements, in the side panel. */
export default function Measure(student: ComponentProps<typeof Measures>) {
  return (
    <Page title={_('measure_0', 'Measurement Details')}>
      <Measures key={student.studentKey} {...student} />
    </Page>
  )
}

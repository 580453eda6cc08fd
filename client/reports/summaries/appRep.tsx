/*
 * Offers three whole-school reports, run in the `patiently` manner instead of the default
 * `withReason`.
 */
import { patiently } from '../../core/work/reports.ts'
import { asks, summaryPage } from './SummaryPage.tsx'

export default summaryPage(
  'Application Data Report',
  { 'Employee Report': asks('empstatus'), 'Class Report': asks('clsstatus'), 'Student Report': asks('stdstatus') },
  patiently,
)

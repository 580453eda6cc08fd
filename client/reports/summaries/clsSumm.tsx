/*
 * Summarises the classes of the school, with `all` deciding between active ones and all of them.
 */
import { call } from '../../core/service/connection.ts'
import { summaryPage } from './SummaryPage.tsx'

export default summaryPage('Class/Group Summary Report', {
  'Run Class Report(Active)': school => call('clssumm', { school, all: false }),
  'Run Class Report(All)': school => call('clssumm', { school, all: true }),
})

/*
 * A summary page with a single button, for the `empsumm` report.
 */
import { asks, summaryPage } from './SummaryPage.tsx'

export default summaryPage('Employee Summary Report', { 'Run Employee Report': asks('empsumm') })

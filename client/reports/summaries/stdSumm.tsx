/*
 * Offers three student summaries, which replace one another in the shared result.
 */
import { asks, summaryPage } from './SummaryPage.tsx'

export default summaryPage('Student Summary Report', {
  'Run Student Report': asks('stdsumm'),
  'Run Specially abled and Student allergy Report': asks('splStdsumm'),
  'Student and parent in same school Report': asks('stdParentSameSumm'),
})

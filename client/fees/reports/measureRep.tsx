/*
 * Sets up the Measurement Report page, which fetches measuresumm for the whole school.
 */
import { studentwisePage } from './FeeReport.tsx'

export default studentwisePage('Measurement Report', 'measuresumm')

/*
 * Sets up the Uniform Order Report page, which fetches dresssumm for the whole school.
 */
import { studentwisePage } from './FeeReport.tsx'

export default studentwisePage('Uniform Order Report', 'dresssumm')

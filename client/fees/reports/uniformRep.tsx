import { studentwisePage } from './ReportPage.tsx'

export default studentwisePage('Uniform Order Report', 'dresssumm')

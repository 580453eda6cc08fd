import { studentwisePage } from './ReportPage.tsx'

export default studentwisePage('Measurement Report', 'measuresumm')

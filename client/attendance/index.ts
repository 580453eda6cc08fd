export { Grids } from './reports/Grids.tsx'
export { AbsencesByDate } from './reports/Sections.tsx'
export { useClassDay } from './students/news.ts'

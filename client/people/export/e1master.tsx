import { call } from '../../core/connection.ts'
import { state } from '../../core/state.ts'
import { Export } from './Export.tsx'

export default function E1master() {
  const load = () => call('excelLoadData', { schoolID: state.school! })
  return <Export title="Student Data for School" file="students.xlsx" loads={{ 'Load Application Data': load }} />
}

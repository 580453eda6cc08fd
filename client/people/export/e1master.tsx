/*
 * Offers one Excel download of the school's student data; the rows are fetched through
 * excelLoadData for the school in state.
 */
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { Export } from './Export.tsx'

export default function E1master() {
  const load = () => call('excelLoadData', { schoolID: state.school! })
  return <Export title="Student Data for School" file="students.xlsx" loads={{ 'Load Application Data': load }} />
}

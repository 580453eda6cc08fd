/*
 * Offers the students of the school's classes for export, either the active ones or all.
 */
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { Export } from './Export.tsx'

export default function E1clsstd() {
  // Returns a function, so nothing is requested until a button is pressed.
  const load = (all: boolean) => () => call('excelLoadDataClsStd', { schoolID: state.school!, all })
  return (
    <Export
      title="Class/Groups Student Data of School"
      file="class-students.xlsx"
      loads={{ 'Load Application Data(Active Only)': load(false), 'Load Application Data(ALL)': load(true) }}
    />
  )
}

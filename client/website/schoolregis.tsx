/*
 * Offers a question form that is tied to the current school.
 */
import { state } from '../core/person/state.ts'
import { QueryPanel } from './QueryPanel.tsx'

export default function Schoolregis() {
  return <QueryPanel schoolId={state.school} rows={6} />
}

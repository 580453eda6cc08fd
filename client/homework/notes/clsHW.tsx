/*
 * Takes no props and hands on the fixed key HW.
 */
import { NotesPage } from './Notes.tsx'

export default function ClsHW() {
  return <NotesPage of="HW" />
}

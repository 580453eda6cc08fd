import { NotesPage } from './Notes.tsx'

export default function ClsCW() {
  return <NotesPage of="CW" />
}

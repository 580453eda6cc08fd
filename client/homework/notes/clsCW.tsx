/*
 * Binds the page of notes to the CW stream, once at load.
 */
import { notesPage } from './Notes.tsx'

export default notesPage('CW')

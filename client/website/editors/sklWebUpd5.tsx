/*
 * Edits the footer's contact text and colour, without the repository.
 */
import { editor } from './Editor.tsx'

export default editor('School Website Update - Footer', ['sklContactClr', 'sklCoord', 'sklContact'], {
  repository: false,
})

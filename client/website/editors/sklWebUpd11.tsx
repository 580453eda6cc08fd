/*
 * Binds the shared editor to the main message and its background.
 */
import { editor } from './Editor.tsx'

export default editor('School Website Update - Main Description', [
  'sklNameShort',
  'sklNameLong',
  'mbackgroundColor',
  'sklMainMsg',
])

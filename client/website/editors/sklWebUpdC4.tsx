/*
 * Binds the shared editor to cards4 and the short name.
 */
import { editor } from './Editor.tsx'

export default editor('School Website Update - Card 4', ['sklNameShort', 'cards4'])

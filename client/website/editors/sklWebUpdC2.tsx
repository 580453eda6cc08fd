/*
 * Binds the shared editor to cards2 and the short name.
 */
import { editor } from './Editor.tsx'

export default editor('School Website Update - Card 2', ['sklNameShort', 'cards2'])

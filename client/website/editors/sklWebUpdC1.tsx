/*
 * Binds the shared editor to cards1 and the short name.
 */
import { editor } from './Editor.tsx'

export default editor('School Website Update - Card 1', ['sklNameShort', 'cards1'])

/*
 * Binds the shared editor to cards3 and the short name.
 */
import { editor } from './Editor.tsx'

export default editor('School Website Update - Card 3', ['sklNameShort', 'cards3'])

/*
 * Binds the shared editor to the carousel and the short name.
 */
import { editor } from './Editor.tsx'

export default editor('School Website Update - Carousel in Main Description', ['sklNameShort', 'carousel'])

/*
 * Binds the shared editor to the video gallery and its colour.
 */
import { editor } from './Editor.tsx'

export default editor('School Website - Video Gallery', ['sklNameShort', 'videogClr', 'videog'])

/*
 * Binds the shared editor to the image gallery and its colour.
 */
import { editor } from './Editor.tsx'

export default editor('School Website - Image Gallery', ['sklNameShort', 'imagegClr', 'imageg'])

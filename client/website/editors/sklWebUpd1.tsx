/*
 * Binds the shared editor to names, slogans and main images; sklMainImgS among them brings in the
 * phone picture helper.
 */
import { editor } from './Editor.tsx'

export default editor('School Website Update', [
  'sklNameShort',
  'sklNameLong',
  'sklSlogan',
  'sklNameLongS',
  'sklSloganS',
  'sklNameClr',
  'sklNameClrS',
  'sklNavClr',
  'sklMainImg',
  'sklMainImgM',
  'sklMainImgS',
  'vHMainImg',
  'vHMainText',
  'vHMobileImg',
  'vHMobileText',
  'animsec',
  'sklMinC4',
])

import { oneOf } from './args.ts'

/**
 * Why somebody alters what is on record. A slip was never so: what followed from it goes along, also weeks later. A change
 * holds from now on, and leaves the past as it was. Where money, rights or a child's place hang on it, the screen asks.
 */
export type Meant = 'slip' | 'change'
export const meant = oneOf('slip', 'change')

import { createContext } from 'preact'
import type { Mark } from './marks.ts'

/** Beside the school, the places by which somebody finds the way on a map for choosing that has no roads. */
export const Landmarks = createContext<readonly Mark[]>([])

/*
 * The single-card page of the staffHandbook shelf, made at load.
 */
import { cardReader } from './Readers.tsx'

export default cardReader('staffHandbook')

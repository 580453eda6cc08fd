/*
 * The single-card page of the events shelf, made at load.
 */
import { cardReader } from './Readers.tsx'

export default cardReader('events')

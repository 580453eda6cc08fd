/*
 * The list page of the staffHandbook shelf, made once at load.
 */
import { cardList } from './Readers.tsx'

export default cardList('staffHandbook')

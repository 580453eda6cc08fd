import { type Hit, type IndexName, type SearchProps, search, searchIndexes } from '../../contract/search.ts'
import { useAnswer } from './answers.ts'
import { caches } from './caches.ts'
import { usrRole } from './session.ts'

export interface Found<T> {
  hits: T[]
  busy: boolean
}

/**
 * What an index finds for a typed text. It runs over the records on the device or asks the server, as the index says;
 * either way the results follow the text, the settings and, on the device, the records.
 */
export function useSearch<I extends IndexName>(index: I, text: string, props: SearchProps = {}): Found<Hit<I>> {
  const { on, cache } = searchIndexes[index]
  const answer = useAnswer('search', on === 'server' ? index : undefined, text, props)
  if (on === 'server') return { hits: (answer.value ?? []) as Hit<I>[], busy: answer.busy }
  return { hits: search(index, caches[cache].find() as Hit<I>[], text, props, usrRole.value?.schoolId), busy: false }
}

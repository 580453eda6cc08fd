import { useSignal } from '@preact/signals'
import {
  type Found,
  type Hit,
  type IndexName,
  type SearchProps,
  search,
  searchIndexes,
} from '../../../contract/search.ts'
import { school } from '../person/session.ts'
import { state } from '../person/state.ts'
import { type Asked, useAnswer } from '../service/answers.ts'
import { caches } from '../service/caches.ts'
import type { Paged } from './pager.ts'

/**
 * What an index finds for a typed text. It runs over the records on the device or asks the server, as the index says;
 * either way the results follow the text, the settings and, on the device, the records. Each text begins at its first
 * page.
 */
export function useSearch<I extends IndexName>(index: I, text: string, props: SearchProps = {}): Paged<Hit<I>> & Asked {
  const { on, cache } = searchIndexes[index]
  const question = JSON.stringify([text, props])
  const turned = useSignal({ question, page: 0 })
  const wanted = { ...props, page: turned.value.question === question ? turned.value.page : 0 }

  const answer = useAnswer('search', on === 'server' ? index : undefined, text, wanted)
  const found = (
    on === 'server'
      ? answer.value
      : search<object>(index, caches[cache].find(), text, { ...wanted, running: school()?.currYear }, state.school)
  ) as Found<Hit<I>> | undefined
  return {
    rows: found?.hits ?? [],
    page: found?.page ?? 0,
    pages: found?.pages ?? 0,
    busy: answer.busy,
    error: answer.error,
    again: answer.again,
    moveTo: page => {
      turned.value = { question, page }
    },
  }
}

import { useSignal } from '@preact/signals'
import type { LucideIcon } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { management } from '../../../contract/access.ts'
import type { StoredFile } from '../../../contract/fields.ts'
import type { RepositoryFile, RepositoryPicture } from '../../../contract/people/pictures.ts'
import { allowed } from '../../core/person/session.ts'
import { ldate } from '../../core/school/helpers.ts'
import type { ImagesC, ImagesC1 } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { useSearch } from '../../core/work/search.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { copiesOf } from '../../kit/files/stored.ts'
import { Page } from '../../kit/Page.tsx'
import { Pager } from '../../kit/Pager.tsx'
import { SearchBox } from '../../kit/SearchBox.tsx'
import { Missing } from '../../kit/states.tsx'

interface Props {
  title: string
  icon: LucideIcon
  publication: 'filerepC' | 'filerepF'
  index: 'ImagesCIndex' | 'ImagesC1Index'
  remove: 'repdel1' | 'repdel2'
  cache: typeof ImagesC | typeof ImagesC1
  /** The button that adds to it. */
  add: ComponentChildren
  /** How many cards stand side by side. */
  columns: string
  /** What shows of a file, among all on the page, and the ways to copy its address. */
  show: (stored: Stored, all: Stored[]) => ComponentChildren
  copy: (stored: Stored) => ComponentChildren
}

/** One file of an entry, with the copies that were stored of it. */
export interface Stored {
  entry: RepositoryPicture | RepositoryFile
  copies: StoredFile[]
}

/** What the school has stored for its messages and pages: to find, to copy the address of, to add to. */
export function Repository({ title, icon, publication, index, remove, cache, add, columns, show, copy }: Props) {
  const asked = useSubscription(publication)
  const text = useSignal('')
  const found = useSearch(index, text.value)
  const all = (found.rows as Stored['entry'][]).flatMap(entry =>
    copiesOf(entry.attachURL ?? []).map((copies): Stored => ({ entry, copies })),
  )
  return (
    <Page title={title} icon={icon} actions={add}>
      <SearchBox found={found} onSearch={next => (text.value = next)} />
      <Pager of={found} />
      {!all.length && <Missing of={asked}>No results found</Missing>}
      <ul class={`grid gap-3 ${columns}`}>
        {all.map(stored => (
          <li key={stored.entry._id + stored.copies[0]!.filename} class="card-box grid grid-rows-[1fr_auto] gap-2">
            <div class="grid content-start gap-1 text-sm wrap-anywhere">
              {show(stored, all)}
              <b>{stored.entry.desc}</b>
              <small class="text-base-content/70">
                {/* The list is sorted by it. */}
                {stored.entry.classID && (
                  <>
                    For: {stored.entry.classID}
                    <br />
                  </>
                )}
                Loaded by: {stored.entry.loadedBy}
                <br />
                On: {ldate(stored.entry.creationDate)}
              </small>
            </div>
            <div class="flex items-center justify-between gap-1">
              {copy(stored)}
              <Delete of={stored} remove={remove} cache={cache} />
            </div>
          </li>
        ))}
      </ul>
    </Page>
  )
}

/** One file, whatever was loaded with it. */
function Delete({ of: { entry, copies }, remove, cache }: { of: Stored } & Pick<Props, 'remove' | 'cache'>) {
  const others = (entry.attachURL ?? []).filter(({ src }) => copies.every(copy => copy.src !== src))
  if (entry.loadedUserId !== account.value && !allowed(management)) return null
  return (
    <DeleteButton
      bare
      toast
      label={`Delete ${copies[0]!.filename}`}
      warning={`${copies[0]!.filename}\n\nMessages and pages that show it already keep it.`}
      run={() =>
        others.length
          ? cache.update(entry._id, { set: { attachURL: others } })
          : call(remove, { id: entry._id, userl: account.value! })
      }
    />
  )
}

import { applyChange, type Change } from '../../contract/change.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import type { Student } from '../../contract/people/student.ts'
import { loosened } from '../../contract/people/userIds.ts'
import { type Kept, useKept } from '../core/work/entry.ts'
import { useDraft } from '../kit/form/draft.ts'
import { Tick } from '../kit/Tick.tsx'

/**
 * A change may take away the number or address by which a user id came in, perhaps a stranger's. Whoever makes it reads that before,
 * and says whether the access stays.
 */
export function useStillIn<T extends Student | Teacher>(of: T | undefined) {
  const draft = useDraft()
  const strangers = useKept<readonly string[]>(['strangers', of?._id], [], ids =>
    Boolean(of?.idWithAccess?.some(each => ids.includes(each.userId))),
  )
  const ask = (after: () => T) => of && <StillIn ids={() => loosened(of, after())} strangers={strangers} />
  return {
    /** Asks it for as long as the record would be so. */
    ask,
    /** The same for a form of the record. */
    form: {
      draft,
      below: ask(() => draft.record.value as unknown as T),
      along: [strangers],
      onDiscard: strangers.clear,
    },
    /** The change with the answers. */
    answered<C extends Change<T>>(change: C): C {
      const gone = of ? loosened(of, applyChange(of, change)).filter(each => strangers.value.includes(each.userId)) : []
      const idWithAccess = of?.idWithAccess?.filter(each => !gone.includes(each))
      return gone.length ? { ...change, set: { ...change.set, idWithAccess } } : change
    },
  }
}

interface Props {
  ids: () => ReturnType<typeof loosened>
  strangers: Kept<readonly string[]>
}

function StillIn({ ids, strangers }: Props) {
  const all = ids()
  if (!all.length) return null
  return (
    <fieldset class="grid justify-items-start rounded-field bg-warning/15 p-3 text-base-content text-sm">
      <legend class="sr-only">Who still gets in?</legend>
      <p role="status">
        These user ids hang on what changes, and stay. Take the tick away from one that isn’t to see this record any
        more.
      </p>
      {all.map(({ userId, username, way }) => (
        <Tick
          key={userId}
          checked={!strangers.value.includes(userId)}
          onValue={stays => {
            const others = strangers.value.filter(each => each !== userId)
            strangers.value = stays ? others : [...others, userId]
          }}
        >
          {[username, way].filter(Boolean).join(', by ')}
        </Tick>
      ))}
    </fieldset>
  )
}

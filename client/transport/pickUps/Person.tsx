/*
 * Shows one person who may collect a student as a card, with status, phone link, type, note and
 * picture. personsOf reads the PickInfo records of a student from the StudentOther cache, and
 * usePersonsFor subscribes to those of a whole class or route. Reading asks for nothing by itself,
 * so a page needs a subscription running beside personsOf. Person only draws the record it is
 * given; buttons come in as children from the page that uses it, and without children there is no
 * footer.
 */
import { Phone } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { PickUpPerson } from '../../../contract/transport/pickUps.ts'
import { activity } from '../../../contract/words.ts'
import { aurl } from '../../core/school/helpers.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Dot } from '../../kit/Dot.tsx'
import { orPlaceholder } from '../../kit/Photo.tsx'
import { Named } from '../../kit/whose.tsx'
import { green, red } from '../colours.ts'

/** Who may collect a student, the newest first. */
export const personsOf = (studentID: string | undefined) =>
  StudentOther.find({ msgType: 'PickInfo', studentID }, { sort: { creationDate: -1 } })

/**
 * Brings them for all on a class's or a route's list. Whoever hands the children over has them before he needs them: there may
 * be no line then.
 */
export const usePersonsFor = (classId: string | undefined) => useSubscription('clsPickPersons', classId)

export function Person({ of: { pickup }, children }: { of: PickUpPerson; children?: ComponentChildren }) {
  // The word comes from activity, but the dot's colour goes by whether the status is truthy: 0 or
  // a missing status gives red. The word serves both as the dot's name and as the text beside it,
  // so the state can be told without the colour.
  const status = activity(pickup.status)
  return (
    <Named name={pickup.pickPersonName} class="card-box wrap-anywhere grid content-between text-sm">
      <div class="flex items-start gap-3">
        <div class="grid grow justify-items-start gap-1">
          <b>
            {pickup.pickPersonName} ({pickup.pickPersonRel})
          </b>
          <p class="flex gap-1.5">
            {_('pickShow_2', 'Status')}:
            <Dot colour={pickup.status ? green : red} name={status}>
              {status}
            </Dot>
          </p>
          <a class="link flex min-h-6 items-center gap-1.5" href={`tel:${pickup.pickPersonPhno}`}>
            <Phone size={14} /> {pickup.pickPersonPhno}
          </a>
          <p>
            {_('pickShow_3', 'Type')}: {pickup.pickUpType}
          </p>
          {pickup.pickUpInfo && <p class="text-base-content/70">{pickup.pickUpInfo}</p>}
        </div>
        <img
          src={aurl(pickup.pickPersonimg?.src)}
          alt=""
          class="size-20 shrink-0 rounded-full bg-base-300 object-cover"
          onError={orPlaceholder}
        />
      </div>
      {children && <footer class="-mx-2 -mb-2 mt-1 flex flex-wrap justify-end">{children}</footer>}
    </Named>
  )
}

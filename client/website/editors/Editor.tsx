/*
 * Builds editing screens for chosen fields of a school's web record. The factory is called once
 * for each screen and returns a component, which looks up the school, the record and the draft
 * when it renders. Form and phone picture helper share that one draft, so the helper sees what has
 * been entered and can enter a value itself. Saving sends the form's change to the cache under the
 * record's _id.
 */
import { Globe } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { RecordOf } from '../../../contract/fields.ts'
import { SklWebSchema } from '../../../contract/website/webPage.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { SklWeb } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Rep } from '../../kit/files/Rep.tsx'
import { useDraft } from '../../kit/form/draft.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { PhonePicture } from './PhonePicture.tsx'

/**
 * Tied to the schema, so a misspelt field in a screen's list fails the type check.
 */
type Field = keyof RecordOf<typeof SklWebSchema>

interface Options {
  /** Whether it takes the addresses of pictures and files. */
  repository?: boolean
  /** Stands above the form. */
  note?: ComponentChildren
}

const unshown = { hint: 'This is kept, but no page shows it.' }
/**
 * Each screen passes this whole table, whichever of these fields its form has: the footer's
 * screen, for one, has only sklCoord of them.
 */
const looks = {
  sklMainImgM: unshown,
  sklMainImgS: { hint: 'Phones show it at its own size, and of a large one only a corner: 640x400 fits.' },
  sklMinC4: unshown,
  sklCoord: unshown,
}

/**
 * One match is enough for the notice: the list 'sklNameShort', 'cards1' brings it up through
 * cards1, though only while the school has optSklMini set.
 */
const notOnMiniSite: Field[] = ['carousel', 'cards1', 'cards2', 'cards3', 'cards4', 'videog', 'imageg']

/** A screen that changes these fields of the school's web record, and no others. */
export const editor = (title: string, fields: Field[], { repository = true, note }: Options = {}) =>
  function Editor() {
    const asked = useSubscription('sklweb', state.school)
    const web = SklWeb.findOne({ sklID: state.school })
    const draft = useDraft()
    // The hooks stand above this exit, so they run in the same order with and without a record.
    if (!web)
      return (
        <Page title={title} icon={Globe}>
          <Missing of={asked}>This school has no website. The support team can set one up.</Missing>
        </Page>
      )
    return (
      <Page title={title} icon={Globe}>
        {note && <p class="alert alert-soft block">{note}</p>}
        {school()?.optSklMini && fields.some(field => notOnMiniSite.includes(field)) && (
          <p class="alert alert-soft block">
            No visitor sees this while “Use the mini site” is on in the school’s options: the mini site doesn’t have it.
          </p>
        )}
        <Card title={`Update for School ID : ${state.school}`}>
          {repository && (
            <p class="mb-4 text-base-content/70 text-sm">
              Pictures and files go by their addresses. Copy one from the repositories behind the round + button.
            </p>
          )}
          <RecordForm
            schema={SklWebSchema}
            fields={fields}
            looks={looks}
            record={web}
            draft={draft}
            below={fields.includes('sklMainImgS') && <PhonePicture draft={draft} />}
            save={(change, { _id }) => SklWeb.update(_id, change)}
            submit="Update"
            done="record has been updated"
            failed="Some problem with record update! "
          />
        </Card>
        {repository && <Rep />}
      </Page>
    )
  }

/*
 * Shows the fee templates of the school, one at a time, and lets administrators change or delete
 * them. The choice lives in the shared state as a record id, and the template shown is found from
 * it at each render. Saving compares the change with the stored template: if it touches a fee that
 * has already begun, the user is asked what is meant, and the answer goes to the service with the
 * change. After saving, the record is cleared and the page asks for a choice again.
 */
import { FileSpreadsheet, ReceiptText } from 'lucide-preact'
import type { Change } from '../../contract/change.ts'
import { dayOf, today } from '../../contract/days.ts'
import { idsRepeated, SchemaFee, type FeeTemplate as Template } from '../../contract/fees/records.ts'
import { meanings } from '../../contract/meant.ts'
import { choose } from '../core/navigation/router.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { FeeTemplate } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { asking } from '../core/work/actions.ts'
import { toast } from '../core/work/notices.ts'
import { DeleteButton } from '../kit/ActionButton.tsx'
import { Details } from '../kit/Details.tsx'
import { Chooser } from '../kit/form/Chooser.tsx'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Arrived, NoData, ToChoose } from '../kit/states.tsx'
import { AddFeeTemplate, useTotal } from './AddFeeTemplate.tsx'

/** The schedules of fees that classes and bus routes name. */
export default function FeeTemplateUpd() {
  const asked = useSubscription('feetemplate')
  const templates = FeeTemplate.find({ schoolID: state.school })
  // An id that isn't among this school's templates, such as that of one just deleted, gives
  // undefined. The page then falls back to its prompt or to the word that there are none.
  const chosen = templates.find(each => each._id === state.record)
  return (
    <Page title="Fee Template Update" icon={ReceiptText} actions={allowed(['admin']) && <AddFeeTemplate />}>
      {allowed(['admin']) ? (
        <a class="btn btn-soft justify-self-start" href="/inputdata/5">
          <FileSpreadsheet size={18} /> Load Fee Template
        </a>
      ) : (
        <p class="text-base-content/70 text-sm">Only administrators add, change and delete templates.</p>
      )}
      <Chooser
        label="Fee Template"
        options={templates.map(({ _id, desc }) => ({ value: _id, label: desc }))}
        value={state.record}
        onValue={id => choose({ record: id })}
      />
      {chosen ? (
        <Chosen of={chosen} />
      ) : (
        <Arrived of={asked}>
          {templates.length ? (
            <ToChoose>Choose a template to see its fees.</ToChoose>
          ) : (
            <NoData>There is no fee template yet.</NoData>
          )}
        </Arrived>
      )}
    </Page>
  )
}

/** What has begun stays as it was charged, unless somebody says that it was wrong. */
function altersBegun({ set }: Change<Template>, { feeObj }: Template) {
  // Compares whole items as text, so a difference in any field counts. The position doesn't
  // matter: moving an item within the list leaves it kept.
  const isKept = (item: Template['feeObj'][number]) =>
    set?.feeObj?.some(each => JSON.stringify(each) === JSON.stringify(item))
  // Only the items of the stored template are looked at, and a start date of today counts as
  // begun. If today is 10 June, editing or removing an item that starts on 1 June gives true,
  // while editing one that starts on 1 July, or adding a new one, gives false. A change that
  // leaves feeObj alone is false at once.
  return !!set?.feeObj && feeObj.some(item => dayOf(item.paySt) <= today() && !isKept(item))
}

/**
 * Everybody sees the details and the form, but the delete button is rendered for administrators
 * only, and saving is refused to the others.
 */
function Chosen({ of }: { of: Template }) {
  return (
    <>
      <Card>
        <div class="flex items-start justify-between gap-2">
          <Details
            of={[
              ['Fee Template Internal Id: ', of._id],
              ['Fee Template Code: ', of.code],
              ['Fee Template Description: ', of.desc],
            ]}
          />
          {allowed(['admin']) && (
            <DeleteButton
              bare
              run={() => FeeTemplate.remove(of._id)}
              done="Deleted."
              failed="You are not allowed to delete - "
            />
          )}
        </div>
      </Card>
      <Card>
        <RecordForm
          schema={SchemaFee}
          record={of}
          draft={useTotal()}
          isShownFirst
          looks={{ code: { label: 'Code' }, feeObj: { label: 'Fee Details' } }}
          refuse={template => ({
            feeObj: template.feeObj.length ? idsRepeated(template) : 'A template needs at least one fee item.',
          })}
          save={async change => {
            // The form is open to all who see the page, so the right is checked here, before
            // anything is asked or sent.
            if (!allowed(['admin'])) {
              toast.error('You are not authorized!', 'Error!')
              return false
            }
            // This only prepares the question. It is put to the user on the next line, and only
            // when a begun fee is altered; any other edit goes through as a plain change.
            const ask = asking.meant(`The fees of ${of.code}`, meanings.fees)
            const meant = altersBegun(change, of) ? await ask() : 'change'
            // No answer means that the user backed out, and the template isn't updated.
            if (!meant) return false
            await FeeTemplate.update(of._id, change, of, meant)
          }}
          after={() => choose({ record: undefined })}
          submit="Save"
          done="Your Fee Template has been updated"
          failed="Some problem with class record update! "
        />
      </Card>
    </>
  )
}

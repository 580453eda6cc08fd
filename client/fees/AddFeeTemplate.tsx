import { idsRepeated, SchemaFee, templateId } from '../../contract/fees/records.ts'
import { FeeTemplate } from '../core/caches.ts'
import { account } from '../core/connection.ts'
import { toast } from '../core/notices.ts'
import { allowed, displayName } from '../core/session.ts'
import { state } from '../core/state.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'

/** The form that creates a fee template. It begins anew for the next one. */
export const AddFeeTemplate = () => (
  <RecordForm
    schema={SchemaFee}
    looks={{ code: { label: 'code' }, feeObj: { label: 'Fee Details' } }}
    stamp={({ code }) => ({
      _id: templateId(state.school!, String(code ?? '')),
      schoolID: state.school,
      creationId: account.value,
      creationBy: displayName(),
      creationDate: new Date(),
    })}
    refuse={template => ({ feeObj: idsRepeated(template) })}
    save={template => {
      if (allowed(['admin'])) return FeeTemplate.insert(template)
      toast.error('You are not authorized!', 'Error!')
      return false
    }}
    submit="Insert"
    done="Your Fee Template has been inserted"
    title="Success!"
    failed="Some problem with Data entered or System "
  />
)

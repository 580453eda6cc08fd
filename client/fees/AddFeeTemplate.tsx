import { Plus } from 'lucide-preact'
import { idsRepeated, SchemaFee, templateId } from '../../contract/fees/records.ts'
import { FeeTemplate } from '../core/caches.ts'
import { account } from '../core/connection.ts'
import { toast } from '../core/notices.ts'
import { allowed, displayName } from '../core/session.ts'
import { state } from '../core/state.ts'
import { FormButton } from '../kit/form/FormDialog.tsx'

/** Creates a fee template. Its form begins anew for the next one. */
export const AddFeeTemplate = () => (
  <FormButton
    label="Add Fee Template"
    icon={Plus}
    title="Create Fee Template"
    wide
    stays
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
    reset={undefined}
    done="Your Fee Template has been inserted"
    failed="Some problem with Data entered or System "
  />
)

import { Plus } from 'lucide-preact'
import { idsRepeated, SchemaFee, templateId } from '../../contract/fees/records.ts'
import { allowed, displayName } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { FeeTemplate } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { toast } from '../core/work/notices.ts'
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

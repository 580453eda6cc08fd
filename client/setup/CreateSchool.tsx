import { NewSchool } from '../../contract/setup/newSchool.ts'
import { call } from '../core/service/connection.ts'
import { toast } from '../core/work/notices.ts'
import { FormDialog } from '../kit/form/FormDialog.tsx'

/** What was typed stays when the dialog is closed and opened again. */
export function CreateSchool({ open, onClose }: { open: boolean; onClose: () => void }) {
  if (!open) return null
  return (
    <FormDialog
      title="Create School"
      onClose={onClose}
      stays
      schema={NewSchool}
      start={{ adminEmail: [''] }}
      about={[]}
      save={async school => {
        const schoolID = school.schoolID.toUpperCase()
        await call('insScl', { ...school, schoolID })
        toast.info(`${schoolID}Admin will be the Admin id will be for accessing this school`, 'Note!')
      }}
    />
  )
}

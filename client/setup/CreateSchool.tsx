import { NewSchool } from '../../contract/setup/newSchool.ts'
import { call } from '../core/connection.ts'
import { toast } from '../core/notices.ts'
import { Button } from '../kit/Button.tsx'
import { Dialog } from '../kit/Dialog.tsx'
import { useDraft } from '../kit/form/draft.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'

/** One line for an address stands there from the start. */
const start = { adminEmail: [''] }

/** What was typed stays when the dialog is closed and opened again. */
export function CreateSchool({ open, onClose }: { open: boolean; onClose: () => void }) {
  const draft = useDraft()
  if (!open) return null
  return (
    <Dialog
      title="Create School"
      onClose={onClose}
      actions={
        <Button look="ghost" onClick={onClose}>
          Close
        </Button>
      }
    >
      <RecordForm
        schema={NewSchool}
        start={start}
        draft={draft}
        save={async school => {
          const schoolID = school.schoolID.toUpperCase()
          await call('insScl', { ...school, schoolID })
          toast.info(`${schoolID}Admin will be the Admin id will be for accessing this school`, 'Note!')
        }}
        submit="Insert"
        reset="Reset"
        done="Updated. "
        title="Success!"
        failed="Looks like there is a problem ! "
      />
    </Dialog>
  )
}

/*
 * Offers a button with a form that creates a school and its first administrator. The typed
 * addresses are split by one helper both when the form checks them and when it saves, so what was
 * checked is what is sent.
 */
import { mailRules } from '../../contract/accounts/user.ts'
import { record, required, text } from '../../contract/fields.ts'
import { NewSchool } from '../../contract/setup/newSchool.ts'
import { call } from '../core/service/connection.ts'
import { toast } from '../core/work/notices.ts'
import { FormButton } from '../kit/form/FormDialog.tsx'

const hint = 'Commas separate several addresses. The first one gets a link to choose the password.'
/**
 * Plain text, because one field may hold several addresses; refuse below tests them one by one.
 */
const schema = record({ ...NewSchool.entries, adminEmail: required(text('Admin email', { hint })) })

/**
 * Blank pieces are dropped: "a, , b," gives ['a', 'b'].
 */
const addressesIn = (typed: string) => typed.split(',').flatMap(each => each.trim() || [])

/** What was typed stays when the dialog is closed and opened again. */
export const CreateSchool = ({ label }: { label: string }) => (
  <FormButton
    label={label}
    title="Create School"
    stays
    schema={schema}
    about={[]}
    refuse={({ adminEmail }) =>
      addressesIn(adminEmail).every(each => mailRules.like.test(each)) ? undefined : { adminEmail: mailRules.message }
    }
    save={async school => {
      // The capitals go into both the stored id and the Admin id in the notice, so the two agree.
      const schoolID = school.schoolID.toUpperCase()
      const adminEmail = addressesIn(school.adminEmail)
      // Awaited, so the notice appears only once the service has accepted the school.
      await call('insScl', { ...school, schoolID, adminEmail })
      toast.info(
        `${schoolID}Admin will be the Admin id for accessing this school. The link to choose its password goes to ${adminEmail[0]}.`,
        'Note!',
      )
    }}
  />
)

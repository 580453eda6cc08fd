import { Upload } from 'lucide-preact'
import { ImagesC1Schema, ImagesCSchema } from '../../../contract/people/pictures.ts'
import { displayName, user } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ImagesC, type ImagesC1 } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { CloseButton } from '../../kit/DialogButton.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'

/** A form that adds to one of the school's repositories, as a page or in a dialog. */
export const loadForm = (title: string, repository: typeof ImagesC | typeof ImagesC1, files: string) =>
  function LoadForm({ inDialog }: { inDialog?: boolean }) {
    const form = (
      <RecordForm
        schema={repository === ImagesC ? ImagesCSchema : ImagesC1Schema}
        fields={['classID', 'desc', 'attachURL']}
        looks={{
          classID: { label: 'Resource for' },
          desc: { label: 'Description of the Resource' },
          attachURL: { label: files },
        }}
        stamp={() => ({
          schoolID: state.school,
          loadedBy: displayName(),
          loadedUserId: account.value,
          loadedUserName: user.value!.username,
          creationDate: new Date(),
        })}
        // Without a file there would be nothing to find.
        refuse={({ attachURL }) => (attachURL?.length ? undefined : { attachURL: 'Choose a file first.' })}
        save={entry => repository.insert(entry)}
        submit="Insert"
        beside={inDialog && <CloseButton label="Close this window" />}
        done="Loaded to school repository"
      />
    )
    if (inDialog)
      return (
        <>
          <h3 class="mb-3 font-semibold text-sm">{title}</h3>
          {form}
        </>
      )
    return (
      <Page title={title} icon={Upload}>
        <Card>{form}</Card>
      </Page>
    )
  }

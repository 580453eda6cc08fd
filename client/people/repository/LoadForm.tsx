import { Upload } from 'lucide-preact'
import { ImagesC1Schema, ImagesCSchema } from '../../../contract/people/pictures.ts'
import { displayName, user } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ImagesC, type ImagesC1 } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { Button } from '../../kit/Button.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'

/** A form that adds to one of the school's repositories. `onClose` closes the dialog that holds it. */
export const loadForm = (title: string, repository: typeof ImagesC | typeof ImagesC1, files: string) =>
  function LoadForm({ onClose }: { onClose?: () => void }) {
    return (
      <Page title={title} icon={Upload}>
        <Card>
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
            done="Loaded to school repository"
          />
        </Card>
        {onClose && (
          <Button look="ghost" onClick={onClose}>
            Close this window
          </Button>
        )}
      </Page>
    )
  }

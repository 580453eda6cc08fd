/*
 * Makes the form components that add an entry to a repository. loadForm is called once for each
 * repository and returns a component that keeps the title, cache and file label it was given. That
 * component is a page by itself or, when given a button's text, a button with a dialog. Both use
 * the same form object, so they save alike.
 */
import { Plus, Upload } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { RecordOf } from '../../../contract/fields.ts'
import { ImagesC1Schema, ImagesCSchema } from '../../../contract/people/pictures.ts'
import { displayName, user } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ImagesC, type ImagesC1 } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'

/**
 * Typed by the schema of ImagesC for both repositories; refuse and save rely on it.
 */
type Entry = RecordOf<typeof ImagesCSchema>

interface Props {
  /** Names the button that opens it, and the dialog. Without it, the form is a page. */
  button?: string
  /**
   * Falls back to the button's text, so "Load Image" titles the dialog too.
   */
  dialog?: string
  /** Stands above the form in the dialog. */
  children?: ComponentChildren
}

/** A form that adds to one of the school's repositories. */
export const loadForm = (title: string, repository: typeof ImagesC | typeof ImagesC1, files: string) =>
  function LoadForm({ button, dialog = button, children }: Props) {
    const schoolID = state.school
    const form = {
      schema: repository === ImagesC ? ImagesCSchema : ImagesC1Schema,
      fields: ['classID', 'desc', 'attachURL'],
      looks: {
        classID: { label: 'Resource for' },
        desc: { label: 'Description of the Resource' },
        attachURL: { label: files },
      },
      // As a function, it reads name, account and time when it is called, not when the form is
      // drawn; only schoolID is fixed at drawing. It needs a signed-in user, for user.value must
      // not be empty.
      stamp: () => ({
        schoolID,
        loadedBy: displayName(),
        loadedUserId: account.value,
        loadedUserName: user.value!.username,
        creationDate: new Date(),
      }),
      // Without a file there would be nothing to find.
      refuse: ({ attachURL }: Entry) => (attachURL?.length ? undefined : { attachURL: 'Choose a file first.' }),
      save: (entry: Entry) => repository.insert(entry),
      submit: 'Insert',
      done: 'Loaded to school repository',
    } as const
    // An empty text counts as no button and leads to the page.
    if (button)
      return (
        <FormButton {...form} label={button} icon={Plus} title={dialog!} stays reset="" close="Close this window">
          <h3 class="font-semibold">{title}</h3>
          {children}
        </FormButton>
      )
    return (
      <Page title={title} icon={Upload}>
        <Card>
          <RecordForm {...form} />
        </Card>
      </Page>
    )
  }

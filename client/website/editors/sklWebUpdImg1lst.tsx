/*
 * Lists the records of ImagesC1 as cards, from which files can be added, deleted and linked to.
 * The cached records and their subscription go to the card list together, and each record becomes
 * one card. Its attachments are drawn as a picture or as a file link, by their kind, with the
 * whole address beneath. Adding goes through the shared insert form, here opened as a dialog with
 * the repository inside.
 */
import { Copy, Images } from 'lucide-preact'
import type { RepositoryFile } from '../../../contract/people/pictures.ts'
import { copyText } from '../../core/device/clipboard.ts'
import { wholeAddress } from '../../core/navigation/links.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { ImagesC1 } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { useTask } from '../../core/work/tasks.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { IconButton } from '../../kit/Button.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { kindOf } from '../../kit/files/media.ts'
import { Rep } from '../../kit/files/Rep.tsx'
import { FileLink } from '../../kit/files/StoredFiles.tsx'
import { Page } from '../../kit/Page.tsx'
import { Picture } from '../Galleries.tsx'
import { InsertForm } from './InsertForm.tsx'

/** The school's stored files, each with the address by which a page can show it. */
export default function SklWebUpdImg1lst() {
  // The find below has no filter, so the list shows everything that this cache holds.
  const asked = useSubscription('filerepF')
  return (
    <Page
      title="School Image Repository Listing"
      icon={Images}
      actions={
        <InsertForm button="Add" dialog="Insert an Image into Repository">
          <Rep />
        </InsertForm>
      }
    >
      <Cards of={ImagesC1.find()} asked={asked} empty="Nothing is stored yet.">
        {entry => <Entry {...entry} />}
      </Cards>
    </Page>
  )
}

/**
 * One record can hold several files. Each gets its own block and copy button, while the delete
 * button removes the record and with it the whole card. A record without attachURL gives a card
 * with only its title and date.
 */
function Entry({ _id, desc, creationDate, attachURL = [] }: RepositoryFile) {
  // One task serves all the copy buttons of a card; each hands it the same whole address that is
  // printed beside it.
  const copy = useTask(copyText, { done: 'Copied' })
  return (
    <RecordCard
      title={desc}
      actions={
        <DeleteButton
          toast
          warning="Messages and pages that show it already keep it."
          run={() => ImagesC1.remove(_id)}
        />
      }
    >
      <small class="text-base-content/70">Created: {ldatet(creationDate)}</small>
      {attachURL.map(file => (
        <div key={file.src}>
          {kindOf(file.src) === 'picture' ? (
            <Picture of={file.src} alt={file.filename} class="h-37.5 w-full rounded-field" />
          ) : (
            <FileLink file={file} among={attachURL} />
          )}
          <p class="mt-1 flex items-center justify-between gap-2">
            <small>Link to be copied: {wholeAddress(file.src)}</small>
            <IconButton
              icon={Copy}
              label={`Copy the link of ${file.filename}`}
              onClick={() => copy(wholeAddress(file.src))}
            />
          </p>
        </div>
      ))}
    </RecordCard>
  )
}

/*
 * Draws the page on which resources are listed as cards, for whatever audience the caller selects.
 * The caller gives a selector and the subscriptions behind it, and the page narrows the result to
 * the current school and sorts it. Each card can open its file or link and a dialog with the
 * details. Removing and editing are offered to administrators only, and editing happens in a slide
 * panel.
 */
import { Eye, FolderOpen, Info, Pencil, Plus } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { nameIn } from '../../../contract/files.ts'
import type { Selector } from '../../../contract/query.ts'
import type { Resource } from '../../../contract/quizzes/resources.ts'
import { wholeAddress } from '../../core/navigation/links.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldate, ldatet } from '../../core/school/helpers.ts'
import type { Asked } from '../../core/service/answers.ts'
import { ResGallery } from '../../core/service/caches.ts'
import { rootAddress } from '../../core/service/config.ts'
import { _ } from '../../core/texts/index.ts'
import { Written } from '../../homework/index.ts'
import { DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { IconButton } from '../../kit/Button.tsx'
import { Cards } from '../../kit/Cards.tsx'
import { Details, Texts } from '../../kit/Details.tsx'
import { Dialog } from '../../kit/Dialog.tsx'
import { CloseButton, useOpen } from '../../kit/DialogButton.tsx'
import { SaveLink } from '../../kit/files/StoredFiles.tsx'
import { OutsideLink } from '../../kit/OutsideLink.tsx'
import { Page } from '../../kit/Page.tsx'

interface Props {
  /**
   * Leaving this out or passing undefined both give the default heading, so a caller can hand on
   * its own optional title unchecked.
   */
  title?: string
  about?: ComponentChildren
  /**
   * Needs no school: schoolId is added after these conditions are spread, so it would also win
   * over one given here.
   */
  of: Selector<Resource>
  /**
   * A list made of several audiences passes one subscription for each of them.
   */
  asked: Asked | Asked[]
  /** The panel in which one is added. */
  add?: 'loadResourceStudent' | 'loadResourceStaff'
}

/** The links and files of one audience, the newest first. */
export const ResourceList = ({ title = _('schoolRes_0', 'Resource List'), about, of, asked, add }: Props) => (
  <Page
    title={title}
    about={about}
    icon={FolderOpen}
    wide
    actions={
      add && <FaceButton label={_('schoolRes_1', 'Add')} icon={Plus} onClick={() => slidePanel.showPanel(add)} />
    }
  >
    <Cards of={ResGallery.find({ ...of, schoolId: state.school }, { sort: { creationDate: -1 } })} asked={asked}>
      {resource => <ResSection of={resource} />}
    </Cards>
  </Page>
)

/**
 * One card. Its heading and the info button open the same dialog, which is mounted only while it
 * is shown. Saving is left out when attachURL equals lurl, unless the address begins with the
 * application's own root: such a link does lead to something that can be saved from here.
 */
function ResSection({ of }: { of: Resource }) {
  const details = useOpen()
  // Stays empty when nothing is attached, and then neither the View link nor the saving link is
  // drawn.
  const address = of.attachURL && wholeAddress(of.attachURL)
  // Only the id is handed over; the edit form finds the record in ResGallery by itself.
  const edit = () => slidePanel.showPanel('editResource', { id: of._id })
  return (
    <article class="card-box flex flex-col gap-2" aria-label={of.descs}>
      {of.imageLink && (
        <img
          src={wholeAddress(of.imageLink)}
          alt=""
          loading="lazy"
          class="aspect-video w-full rounded-field object-cover"
        />
      )}
      <button type="button" class="wrap-anywhere grid cursor-pointer text-left" onClick={details.open}>
        <b class="font-semibold">{of.descs}</b>
        <span class="text-base-content/70 text-sm">{ldate(of.creationDate)}</span>
      </button>
      <footer class="-mx-2 mt-auto -mb-2 flex justify-end">
        {address && (
          <OutsideLink to={address} class="btn btn-ghost btn-square text-primary">
            <Eye size={20} />
            <span class="sr-only">View</span>
          </OutsideLink>
        )}
        <IconButton icon={Info} label="Details" onClick={details.open} />
        {allowed(['admin']) && (
          <>
            <DeleteButton bare run={() => ResGallery.remove(of._id)} done="Resource has been deleted." />
            <IconButton icon={Pencil} label="Edit" onClick={edit} />
          </>
        )}
        {/* A link is no file: saving it would only lead away from the application. */}
        {address && (of.attachURL !== of.lurl || address.startsWith(rootAddress())) && (
          <SaveLink src={address} filename={nameIn(address)} />
        )}
      </footer>
      {details.shown && <ResModal of={of} onClose={details.close} />}
    </article>
  )
}

/**
 * Lists a resource in full. A pasted link stands in both attachURL and lurl, so the Link row is
 * filled only when the two differ; otherwise the same address would appear twice. The description
 * is wrapped in Written only if there is one.
 */
const ResModal = ({ of, onClose }: { of: Resource; onClose: () => void }) => (
  <Dialog title={of.descs} onClose={onClose} actions={<CloseButton label={_('resModal_4', 'Close')} />}>
    <div class="grid grid-cols-1 gap-4">
      <Texts of={[[_('resModal_0', 'Description'), of.descl && <Written of={of.descl} />]]} />
      <Details
        sparse
        of={[
          [_('resModal_1', 'Loaded By'), of.loadedBy],
          [_('resModal_2', 'created On'), ldatet(of.creationDate)],
          [_('resModal_3', 'Resource URL'), of.attachURL && <OutsideLink to={wholeAddress(of.attachURL)} />],
          ['Link', of.lurl !== of.attachURL && of.lurl && <OutsideLink to={wholeAddress(of.lurl)} />],
        ]}
      />
    </div>
  </Dialog>
)

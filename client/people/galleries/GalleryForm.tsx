import { Images } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useEffect, useRef } from 'preact/hooks'
import { ImgGal } from '../../../contract/people/pictures.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { pickList, useFreshPickLists } from '../../core/school/pickLists.ts'
import { ImageGallery } from '../../core/service/caches.ts'
import { Rep } from '../../kit/files/Rep.tsx'
import { useDraft, type Values } from '../../kit/form/draft.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'

interface Props {
  title: string
  about?: string
  children: ComponentChildren
}

/** The frame of a gallery's form, with the way to the stored pictures whose addresses go into it. */
export const GalleryPage = ({ children, ...page }: Props) => (
  <Page {...page} icon={Images}>
    <Card>{children}</Card>
    <Rep />
  </Page>
)

function targetsOf({ etype }: Values) {
  if (etype === 'Student') return pickList('stdlist').map(({ id = '', label }) => ({ value: id, label }))
  return etype === 'Class' ? pickList('classlist') : []
}

/** What the forms of galleries have in common. */
export function useGalleryForm() {
  useFreshPickLists('stdlist', 'classlist')
  const draft = useDraft()
  const { etype } = draft.values
  const before = useRef(etype)
  // Students that were chosen are no classes.
  useEffect(() => {
    if (before.current && 'etype' in draft.entered.peek() && before.current !== etype) draft.enter('imgid', [])
    before.current = etype
  }, [etype])
  return {
    draft,
    schema: ImgGal,
    fields: ['etype', 'show', 'imgid', 'imggalDesc', 'imglist'] as const,
    looks: { imgid: { label: 'Select', choices: targetsOf } },
    done: 'Updated',
    failed: 'Some problem with Data entered or System ',
  }
}

const newGallery = { show: true, imglist: [{ imgTitle: '', vtype: 'image', imgl: '' }] }

/** For the class that it is about, or for those whom the form asks for. */
export const NewGallery = ({ of }: { of?: string | undefined }) => (
  <GalleryPage title="Create Image/Video Gallery" about={of && formatcls(of)}>
    <RecordForm
      {...useGalleryForm()}
      {...(of && { fields: ['show', 'imggalDesc', 'imglist'] })}
      start={newGallery}
      stamp={{ ...(of && { etype: 'Class', imgid: [of] }), sklid: state.school }}
      save={gallery => ImageGallery.insert(gallery)}
      submit="Send"
    />
  </GalleryPage>
)

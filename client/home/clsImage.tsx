/*
 * Gives the class gallery a page of its own; the class heading goes into `about`, so the title
 * stays the same.
 */
import { Images } from 'lucide-preact'
import { useClass } from '../core/school/classInContext.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { ClassGallery } from '../people/index.ts'

export default function ClsImage() {
  return (
    <Page title={_('clsImage_1', 'Gallery')} icon={Images} about={useClass().heading}>
      <ClassGallery />
    </Page>
  )
}

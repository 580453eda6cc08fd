/*
 * Shows the news of the class in context, with its gallery above if the classGallery feature is
 * on.
 */
import { Newspaper } from 'lucide-preact'
import { openLinkRule } from '../core/navigation/links.ts'
import { useClass } from '../core/school/classInContext.ts'
import { shows } from '../core/school/features.ts'
import { _ } from '../core/texts/index.ts'
import { Html } from '../kit/Html.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Missing } from '../kit/states.tsx'
import { ClassGallery } from '../people/index.ts'

/**
 * Made once for the module, as it depends on nothing in a render.
 */
const follow = openLinkRule({ leave: ['#', '#a', '/'], leaveOnWeb: 'all' })

/** The pictures of the class in context, and what its teachers have to tell. */
export default function ClsTitbits() {
  // The news is the record's page field. An empty page and a record not yet here both lead to
  // Missing, which gets the subscription's state.
  const { asked, of, heading } = useClass()
  return (
    <Page title={`${heading} ${_('clsTitbits_1', 'Class News')}`} icon={Newspaper}>
      {shows('classGallery') && (
        <Card title={_('clsImage_1', 'Gallery')}>
          <ClassGallery />
        </Card>
      )}
      <Card title="News">
        {of?.page ? <Html of={of.page} onClick={follow} /> : <Missing of={asked}>No News</Missing>}
      </Card>
    </Page>
  )
}

/*
 * Frames the help guide as a page with a title and icon.
 */
import { BookOpen } from 'lucide-preact'
import { Page } from '../../kit/Page.tsx'
import { Guide } from './Guide.tsx'

export default function HelpMain() {
  return (
    <Page title="Help Guide" icon={BookOpen}>
      <Guide />
    </Page>
  )
}

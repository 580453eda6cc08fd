/*
 * Shows one review note, whose id a slide panel can pass in.
 */
import { MessageSquareText } from 'lucide-preact'
import { NotePage } from './NotePage.tsx'

export default ({ record }: { record?: string }) => (
  <NotePage of="Review" icon={MessageSquareText} title="Review" record={record} />
)

/*
 * The id makes the panel change that stored placeholder.
 */
import { EntryPanel } from './EntryForm.tsx'

export default function ClsQuizMainPUpdate({ id }: { id: string }) {
  return <EntryPanel docType="Placeholder" id={id} />
}

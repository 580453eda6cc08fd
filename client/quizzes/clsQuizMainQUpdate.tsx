/*
 * The id makes the panel change that stored question.
 */
import { EntryPanel } from './EntryForm.tsx'

export default function ClsQuizMainQUpdate({ id }: { id: string }) {
  return <EntryPanel docType="Question" id={id} />
}

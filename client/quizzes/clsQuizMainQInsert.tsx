/*
 * Without an id, the panel creates a new question.
 */
import { EntryPanel } from './EntryForm.tsx'

export default function ClsQuizMainQInsert() {
  return <EntryPanel docType="Question" />
}

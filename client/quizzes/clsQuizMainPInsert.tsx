/*
 * Without an id, the panel creates a new placeholder.
 */
import { EntryPanel } from './EntryForm.tsx'

export default function ClsQuizMainPInsert() {
  return <EntryPanel docType="Placeholder" />
}

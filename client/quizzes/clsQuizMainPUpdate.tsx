import { entryPanel } from './EntryForm.tsx'

export default entryPanel('Placeholder')

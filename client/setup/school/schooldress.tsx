import { Shirt } from 'lucide-preact'
import { textPage } from './SchoolPage.tsx'

/** What parents read when they order the uniform. */
export default textPage('School Dress Information', Shirt, 'schooldress')

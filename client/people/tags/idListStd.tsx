/*
 * The tag list page for students, made once at import.
 */
import { tagList } from './TagList.tsx'

export default tagList('Student')

import { SchoolSite } from './SchoolSite.tsx'

/** The short form of a school's pages. */
export default function Sklmini() {
  return <SchoolSite />
}

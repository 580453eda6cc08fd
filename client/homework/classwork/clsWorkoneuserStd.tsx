/*
 * Keeps no state of its own and passes on a title.
 */
import { WorkPage } from './WorkPage.tsx'

export default function ClsWorkoneuserStd() {
  return <WorkPage title="Vazidudez Material Detail" />
}

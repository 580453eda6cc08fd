/*
 * Shows the shared homework list without teaching and without actions.
 */
import { HomeWorkList } from './HomeWorkList.tsx'

export default function ClsHomeWorkStdList() {
  return <HomeWorkList />
}

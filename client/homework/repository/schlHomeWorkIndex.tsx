/*
 * Gives the shared search the names of the homework repository, so that an opened record is shown
 * by schlHomeWorkDisp.
 */
import { _ } from '../../core/texts/index.ts'
import { RepositorySearch } from '../content/RepositorySearch.tsx'

export default function SchlHomeWorkIndex() {
  return (
    <RepositorySearch
      about={_('clsHomeWorkList_1', 'Homework, Assignments')}
      publication="schlHomeWork"
      index="SchlHomeWorkIndex"
      tree="getSchlRepo"
      panel="schlHomeWorkDisp"
    />
  )
}

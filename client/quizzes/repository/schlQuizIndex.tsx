/*
 * Sets up the shared repository search for the school's assessments; its panel, schlQuizIndexDisp,
 * shows a single one.
 */
import { _ } from '../../core/texts/index.ts'
import { RepositorySearch } from '../../homework/index.ts'

export default function SchlQuizIndex() {
  return (
    <RepositorySearch
      about={_('clsQuizMainListStd_1', 'Assessments, Quizzes')}
      publication="schlQuiz"
      index="SchlQuizIndex"
      tree="getSchlQuizRepo"
      panel="schlQuizIndexDisp"
    />
  )
}

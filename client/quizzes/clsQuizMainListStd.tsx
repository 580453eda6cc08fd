/*
 * Without the teaching flag, the list keeps to shown assessments.
 */
import { QuizList } from './QuizList.tsx'

export default function ClsQuizMainListStd() {
  return <QuizList />
}

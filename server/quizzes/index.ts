/*
 * Gathers the four modules for assessments and resources in one list.
 */
import * as answers from './answers.ts'
import * as copies from './copies.ts'
import * as quizzes from './quizzes.ts'
import * as resources from './resources.ts'

export default [answers, copies, quizzes, resources]

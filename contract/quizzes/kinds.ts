export { Attempts, QuizAnswers, QuizEntries, Quizzes, RepositoryEntries, RepositoryQuizzes } from './quiz.ts'
export { Resources } from './resources.ts'

export { ClassworkItems } from './classwork.ts'
export { HomeWorkAnswers, HomeWorks, RepositoryHomeWorks } from './homework.ts'

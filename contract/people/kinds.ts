export { Employees } from './employee.ts'
export { Galleries, RepositoryFiles, RepositoryPictures } from './pictures.ts'
export { SmsReceivers, Students } from './student.ts'
export { IdTags, SwipeDays } from './tags.ts'

import type { RoleList } from '../accounts/user.ts'
import type { Selector } from '../query.ts'
import type { ToDo } from './todo.ts'

/** Tasks in which an employee has a part and that are not over. */
export const openTasks = ({ empIdf = '' }: RoleList = {}): Selector<ToDo> => ({
  status: { $nin: ['Completed', 'Abandoned', 'Archive'] },
  $or: ['creationId', 'primaryId', 'teamIds', 'infoIds'].map(part => ({ [part]: empIdf })),
})

import type { RoleList } from '../accounts/user.ts'
import type { Selector } from '../query.ts'
import type { ToDo } from './todo.ts'

/** Tasks in which an employee has a part. */
export const ownTasks = ({ empIdf = '' }: RoleList = {}): Selector<ToDo> => ({
  $or: ['creationId', 'primaryId', 'teamIds', 'infoIds'].map(part => ({ [part]: empIdf })),
})

/** Those of them that are not over. */
export const openTasks = (lists?: RoleList): Selector<ToDo> => ({
  status: { $nin: ['Completed', 'Abandoned', 'Archive'] },
  ...ownTasks(lists),
})

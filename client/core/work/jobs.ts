import { state } from '../person/state.ts'
import { account, call } from '../service/connection.ts'
import { asking, useAction } from './actions.ts'

/** Work on all records of the school that its office starts from a menu. */
export interface Job {
  /** Jobs of one name run once at a time, whichever menu started them. */
  name: string
  run: () => Promise<void>
  /** Said while it runs: the title and the text. */
  wait?: readonly [string, string]
  done: string
}

export const feeJob: Job = {
  name: 'createFeeList',
  run: () => call('createFeeList', state.school!, account.value!),
  wait: ['Info', 'Submitting job, please be patient and wait for the completion notification'],
  done: 'Fee List recreated for all students, please check!',
}
export const stockJob: Job = {
  name: 'calcInventory',
  run: () => call('calcInventory', state.school!),
  done: 'Stock status created!',
}
export const classListJob: Job = {
  name: 'updStdCurrCls',
  run: () => call('updStdCurrCls', state.school!),
  done: 'Student Class List updated!',
}
export const notificationJob: Job = {
  name: 'createNotificationListSklOn',
  run: () => call('createNotificationListSklOn', state.school!),
  wait: ['info', 'Please wait...it takes time to run this job'],
  done: 'New Notification List created!',
}

export const useJob = (job: Job, title: string, text: string) =>
  useAction({ ...job, ask: asking.sure(text, 'Start', title) })

import { state } from '../core/person/state.ts'
import { account, call } from '../core/service/connection.ts'
import type { Job } from '../core/work/jobs.ts'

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

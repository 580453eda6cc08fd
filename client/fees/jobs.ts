import { feeOffice } from '../../contract/fees/roles.ts'
import { counted } from '../../contract/words.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { account, call } from '../core/service/connection.ts'
import { asking, useAction } from '../core/work/actions.ts'
import type { Job } from '../core/work/jobs.ts'
import { tell } from '../core/work/notices.ts'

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

/**
 * Other prices reach the accounts only with the job. To be called once something is saved on which they hang: it asks where
 * anybody owes something else by now.
 */
export const useRecalculation = () =>
  useAction({
    ...feeJob,
    ask: async () => {
      const count = await call('feesOutdated', state.school!)
      if (!count) return undefined
      const title = 'Recalc Fee All?'
      const text = `The accounts of ${counted(count, 'student')} don’t say so yet: families see and pay what stood there before.`
      if (allowed(feeOffice)) return asking.sure(`${text} Start the job now, or later from the menu.`, 'Start', title)()
      await tell('Families don’t see it yet', `${text} Ask the fee office to run “Recalc Fee All”.`)
      return undefined
    },
  })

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
  run: () => call('createFeeList', state.school!, account.value),
  isShownFirst: true,
  inParts: true,
  wait: ['Info', 'Submitting job, please be patient and wait for the completion notification'],
  done: 'Fee List recreated for all students, please check!',
}
export const stockJob: Job = {
  name: 'calcInventory',
  run: () => call('calcInventory', state.school!),
  done: 'Stock status created!',
}

/**
 * The accounts follow what changes, but the office opens the fees of a year. To be called once something is saved on which they
 * hang: it asks where the running year waits for that.
 */
export const useOpening = () =>
  useAction({
    ...feeJob,
    ask: async () => {
      const count = await call('feesUnopened', state.school!)
      if (!count) return undefined
      const text = `The fees of this year aren’t open yet: ${counted(count, 'student')} owe nothing until then.`
      if (allowed(feeOffice))
        return asking.sure(`${text} Start the job now, or later from the menu.`, 'Start', 'Recalc Fee All?')()
      await tell('The fees aren’t open yet', `${text} Ask the fee office to run “Recalc Fee All”.`)
      return undefined
    },
  })

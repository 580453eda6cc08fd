import { account, call } from './connection.ts'
import { ask, dismiss, tell, textOf, toast } from './notices.ts'
import { state } from './state.ts'
import { type Task, useTask } from './tasks.ts'

/** Work on all records of the school that its office starts from a menu. */
export interface Job {
  /** Jobs of one name run once at a time, whichever menu started them. */
  name: string
  run: () => Promise<void>
  /** Said while it runs: the text and its title. */
  wait?: readonly [string, string]
  done: string
}

export const feeJob: Job = {
  name: 'createFeeList',
  run: () => call('createFeeList', state.school!, account.value!),
  wait: ['Submitting job, please be patient and wait for the completion notification', 'Info'],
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
  wait: ['Please wait...it takes time to run this job', 'info'],
  done: 'New Notification List created!',
}

/** Asks first, and tells how it ended. */
export const useJob = ({ name, run, wait, done }: Job, title: string, text: string): Task<[]> =>
  useTask(
    async () => {
      if (!(await ask({ title, text, confirm: 'Start', cancel: 'Cancel' }))) return
      const waiting = wait ? toast.info(...wait) : 0
      try {
        await run()
        void tell('Success!', done)
      } catch (error) {
        void tell('Error!', `Problem : ${textOf(error)}`)
      } finally {
        dismiss(waiting)
      }
    },
    { name },
  )

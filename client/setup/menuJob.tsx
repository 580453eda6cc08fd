/*
 * Builds a menu page whose two entries carry jobs where other menus carry an address.
 */
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import type { Job } from '../core/work/jobs.ts'
import { menuPage } from '../kit/MenuPage.tsx'

/**
 * The name equals the server method that the job calls. The school is looked up at the moment of
 * running, so the entry follows the school then in context.
 */
const classListJob: Job = {
  name: 'updStdCurrCls',
  run: () => call('updStdCurrCls', state.school!),
  done: 'Student Class List updated!',
}
/**
 * Besides the closing text this job has a waiting one, since it can take a while.
 */
const notificationJob: Job = {
  name: 'createNotificationListSklOn',
  run: () => call('createNotificationListSklOn', state.school!),
  wait: ['info', 'Please wait...it takes time to run this job'],
  done: 'New Notification List created!',
}

export default menuPage('Adhoc Jobs', 'Menu', () => ({
  title: 'Adhoc Jobs',
  entries: [
    ['menuJob_1', classListJob, 'Recreate Student Class List'],
    ['menuJob_2', notificationJob, 'Recreate Notification List'],
  ],
}))

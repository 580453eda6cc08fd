/*
 * Defines two jobs that have the server renew the student class list and the notification list of
 * one school, with the texts shown around them.
 */
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import type { Job } from '../core/work/jobs.ts'

export const classListJob: Job = {
  name: 'updStdCurrCls',
  // The school is read when the job runs, not when the module loads, so a later change of school
  // is respected.
  run: () => call('updStdCurrCls', state.school!),
  done: 'Student Class List updated!',
}
export const notificationJob: Job = {
  name: 'createNotificationListSklOn',
  run: () => call('createNotificationListSklOn', state.school!),
  wait: ['info', 'Please wait...it takes time to run this job'],
  done: 'New Notification List created!',
}

import { type MenuGroup, menuPage } from '../kit/MenuPage.tsx'
import { classListJob, notificationJob } from './jobs.ts'

/** Also for the top bar. */
export const groups = (): MenuGroup[] => [
  {
    title: 'Adhoc Jobs',
    entries: [
      ['menuJob_1', classListJob, 'Recreate Student Class List'],
      ['menuJob_2', notificationJob, 'Recreate Notification List'],
    ],
  },
]

export default menuPage('Adhoc Jobs', 'Menu', groups)

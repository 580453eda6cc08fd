import { menuPage } from '../kit/MenuPage.tsx'
import { classListJob, notificationJob } from './jobs.ts'

export default menuPage('Adhoc Jobs', 'Menu', () => ({
  title: 'Adhoc Jobs',
  entries: [
    ['menuJob_1', classListJob, 'Recreate Student Class List'],
    ['menuJob_2', notificationJob, 'Recreate Notification List'],
  ],
}))

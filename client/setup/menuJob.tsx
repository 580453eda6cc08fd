import { classListJob, notificationJob } from '../core/jobs.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Adhoc Jobs', 'Menu', () => [
  entry('menuJob_1', classListJob),
  entry('menuJob_2', notificationJob),
])

import { menuPage } from '../kit/MenuPage.tsx'
import { classListJob, notificationJob } from './jobs.ts'

export default menuPage('Adhoc Jobs', 'Menu', () => [
  ['menuJob_1', classListJob],
  ['menuJob_2', notificationJob],
])

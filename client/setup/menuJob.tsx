import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'
import { classListJob, notificationJob } from './jobs.ts'

export default menuPage('Adhoc Jobs', 'Menu', () => [
  entry(
    [
      _('menuJob_1', 'Recreate Student Class List'),
      _(
        'menuJob_1t',
        'Run this job after allocating students to class or if the class is not appearing correctly on student records',
      ),
    ],
    classListJob,
  ),
  entry(
    [
      _('menuJob_2', 'Recreate Notification List'),
      _('menuJob_2t', 'Run this job after changing SMS numbers for students'),
    ],
    notificationJob,
  ),
])

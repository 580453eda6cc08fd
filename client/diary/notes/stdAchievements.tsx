/*
 * Lists the award notes of the student, each as a link that leads to the single note by its id.
 * Notes picks the records of kind "Reco" and calls the function given to it for the row of each
 * one; a note without a subject is titled "Award".
 */
import { Award } from 'lucide-preact'
import { linkTo } from '../../core/navigation/addresses.ts'
import { ldate } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Notes, RowContent, row } from './NoteParts.tsx'

export default function StdAchievements() {
  return (
    <StudentPage title={_('stdAchievements_0', 'Achievements, Awards')} icon={Award}>
      <Notes of="Reco">
        {({ _id, msgSubject, creationDate }) => (
          <a class={row} href={linkTo('/stdShowachievements/:id', _id)}>
            <RowContent title={msgSubject ?? 'Award'}>
              {_('stdAchievements_2', 'Created on')}: {ldate(creationDate)}
            </RowContent>
          </a>
        )}
      </Notes>
    </StudentPage>
  )
}

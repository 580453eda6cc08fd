/*
 * Shows the subjects of a class in a table, with links to the sheet and the form for those who may
 * edit. The record keeps only a teacher's id with each subject, so the name is looked up among the
 * class's staff by `teacherOf`. Where nobody is found, the name stays empty.
 */
import { teacherOf } from '../../../contract/classes/stays.ts'
import { subjectCalled } from '../../../contract/people/names.ts'
import { _ } from '../../core/texts/index.ts'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { ClassPage, mayEdit, Ways } from './ClassPage.tsx'

/** The subjects of the class, and who teaches them. */
export default function ClassSubject() {
  return (
    <ClassPage title={_('classSubject_1', 'Assessment Areas')}>
      {({ subList = [], classTeacher }) => (
        <>
          {mayEdit() && <Ways sheet={['Load Subject-Teacher', '/inputdatacls/21']} form="/asmntAreaFD" />}
          <Card>
            <Table
              rows={subList}
              empty="This class has no subjects yet."
              columns={[
                ['Subject Id', each => each.subId],
                ['Subject', subjectCalled],
                ['Teacher Id', each => each.teacherId],
                ['Teacher Name', each => teacherOf({ classTeacher }, each)?.teacherName],
              ]}
            />
          </Card>
        </>
      )}
    </ClassPage>
  )
}

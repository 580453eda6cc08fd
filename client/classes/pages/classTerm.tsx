/*
 * Shows the terms of a class with the share each has in the final marks, and offers those who may
 * edit the links to the sheet and the form. A record without a `termList` counts as one with no
 * terms, so the table shows its empty text.
 */
import { _ } from '../../core/texts/index.ts'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { ClassPage, mayEdit, Ways } from './ClassPage.tsx'

/** The terms of the class, and what each counts for. */
export default function ClassTerm() {
  return (
    <ClassPage title={_('classTerm_1', 'Term List')}>
      {({ termList = [] }) => (
        <>
          {mayEdit() && <Ways sheet={['Load in Excel', '/inputdatacls/24']} form="/termFTD" />}
          <Card>
            <Table
              rows={termList}
              empty="This class has no terms yet."
              columns={[
                ['Term Id', each => each.termId],
                ['Description', each => each.desc],
                ['Contribution(%) to\nFinal Marks', each => each.contribution],
              ]}
            />
          </Card>
        </>
      )}
    </ClassPage>
  )
}

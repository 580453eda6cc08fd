/*
 * Edits an appreciation or award through EditAppraisal, with a form that depends on the loaded
 * record. Kind and badge are not among the fields, so they stay as they were given.
 */
import { type Chosen, citation, EditAppraisal } from './AppraisalForms.tsx'
import { Content } from './GivenParts.tsx'

/**
 * For an appreciation, the badge and points are repeated above the form. The description is
 * blanked in that copy because it is already a field of the form. An award gets no such block.
 */
export default function ClsInternalApprUpd({ record }: Chosen) {
  return (
    <EditAppraisal
      record={record}
      title="Edit Appreciation or Award"
      form={({ msgFrom }) => ({
        fields: ['observationDate', 'shortDesc', 'description', 'attachFiles'],
        looks: {
          // An award that came by a message is formatted.
          description: msgFrom ? { label: citation.label } : citation,
          attachFiles: { when: { msgType: 'Reco' } },
        },
      })}
      fixed={of =>
        of.msgType === 'Appreciation' && (
          <div class="grid gap-2 text-sm">
            <Content of={{ ...of, description: undefined }} />
            <i>Note: To change Badge you will have to delete this record and recreate.</i>
          </div>
        )
      }
    />
  )
}

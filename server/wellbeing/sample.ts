import type { CampaignMain, CampaignTarget } from '../../contract/wellbeing/campaign.ts'
import type { Sample } from '../sample/sample.ts'
import { refreshCampaigns } from './wellbeing.ts'

/** Campaigns that ask parents, students and staff. */
export default function wellbeing({ store, add, all, day, at, year }: Sample) {
  const msgClass = ['5-A', '2-A'].map(name => `GRN-${year}-${name}`)
  const students = (type: CampaignTarget['type']) =>
    all('Classyear')
      .filter(each => msgClass.includes(each._id))
      .flatMap(of =>
        of.studentList!.map(({ _id = '', studentName = '' }) => ({
          _id,
          name: studentName,
          type,
          classDescription: of.classDescription,
          classes: [[of.class1, of.section].join('-')],
        })),
      )
  const employees = all('Teacher')
    .filter(each => each.schoolID === 'GRN')
    .map(({ _id, teacherName, deptDesc }) => ({
      _id,
      name: teacherName,
      type: 'Staff' as const,
      classDescription: deptDesc,
    }))

  const campaign = (
    code: string,
    campaignDesc: string,
    campaignType: CampaignMain['campaignType'],
    target: CampaignMain['target'],
    targetList: CampaignTarget[],
  ) =>
    add('Campaign', {
      _id: `GRN-campaign-${code}`,
      doctype: 'Main',
      schoolId: 'GRN',
      campaignDesc,
      campaignType,
      status: 'progress',
      inviteMailBody: `<p>${campaignDesc}: your answer helps us to plan.</p>`,
      firstMailBody: '<p>Please answer before the last day.</p>',
      reminderMailBody: '<p>There is still time to answer.</p>',
      stDate: day(-3),
      enDate: day(11),
      ansOnce: true,
      msgClass,
      target,
      targetList,
      surveyQ: [],
      creationDate: at(-5),
      creationId: 'user-principal',
      creationBy: 'Meenakshi Rao',
      modiDate: at(-3),
      modiId: 'user-principal',
      modiBy: 'Meenakshi Rao',
    })
  campaign('trip', 'Trip to the observatory', 'consent', 'parent', students('Guardian'))
  campaign('rules', 'Rules of the laboratory', 'memo', 'student', students('Student'))
  campaign('safety', 'Fire drill on Monday', 'memo', 'staff', employees)
  for (const role of all('UsrRole')) refreshCampaigns(store, role)
}

/*
 * Words the lines shared by both kinds of search card. In `pursuits`, "Chess" trained at "City
 * Club" reads "Chess at City Club"; a place without an activity is not shown.
 */
import { _ } from '../../core/texts/index.ts'
import type { Line } from '../../kit/Details.tsx'

// What the cards of students and of employees both say

export const pursuits = (achievements?: string, activities?: string, trainedAt?: string): Line[] => [
  [_('stdHome_10', 'Achievements Awards'), achievements],
  [_('stdInfo_55', 'Extra-Curricular activities'), activities && [activities, trainedAt].filter(Boolean).join(' at ')],
]

/**
 * All three fields are optional, so an employee and a student's contact both fit.
 */
export function contactDetails({
  name,
  mobileNo,
  mailID,
}: Partial<Record<'name' | 'mobileNo' | 'mailID', string>>): Line {
  // A missing or empty field leaves a falsy entry, filtered out below.
  const details = [
    name && `${_('schlStudentInfo_6', 'Contact Name')} : ${name}`,
    mobileNo && `${_('stdInfo_47', 'Mobile Number')} : ${mobileNo}`,
    mailID && `${_('stdInfo_9', 'Mail Id')} : ${mailID}`,
  ]
  // One detail to a line; with none of them the value is an empty string.
  return [_('sklfooter_0', 'Contact Details'), details.filter(Boolean).join('\n')]
}

import { type AttendType, attendTypes } from '../../../contract/attendance/staff.ts'

const labels: Record<AttendType, string> = {
  OnSite: 'On Site',
  WFH: 'Work from Home',
  Training: 'Training',
  OfficeWork: 'Office Work',
  Other: 'Other',
}

export const typeChoices = attendTypes.map(value => ({ value, label: labels[value] }))

/** The type that an input gives; the first where it is none. */
export const typeOf = (value: string | undefined) => attendTypes.find(type => type === value) ?? 'OnSite'

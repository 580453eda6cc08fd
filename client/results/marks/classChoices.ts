import type { Classyear, subTObj } from '../../../contract/setup/classyear.ts'

export const termChoices = ({ termList = [] }: Classyear) =>
  termList.map(({ termId, desc }) => ({ value: termId, label: desc }))

export const subjectChoices = (subjects: readonly subTObj[] = []) =>
  subjects.map(({ subId, subject, subjectCategory }) => ({ value: subId, label: `${subject}(${subjectCategory})` }))

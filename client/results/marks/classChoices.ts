/*
 * Turns the terms and subjects of a class into choices that store the code and show the name; an
 * absent list gives no choices.
 */
import { subjectChoice } from '../../../contract/people/names.ts'
import type { Classyear, subTObj } from '../../../contract/setup/classyear.ts'

export const termChoices = ({ termList = [] }: Classyear) =>
  termList.map(({ termId, desc }) => ({ value: termId, label: desc }))

export const subjectChoices = (subjects: readonly subTObj[] = []) =>
  subjects.map(each => ({ value: each.subId, label: subjectChoice(each) }))

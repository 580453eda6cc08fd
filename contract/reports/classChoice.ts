import type { Classyear } from '../classes/classyear.ts'

/** Stands in place of a class's id for all active classes and groups. */
export const allClasses = 'ALL'

export const labelOf = ({ classDescription = '', class1, section, year }: Classyear) =>
  `${classDescription}-${class1}${section ? ` ${section}` : ''}${year ? `(${year})` : ''}`

/** The labels to choose from, by the ids. */
export const choiceOf = (classes: readonly Classyear[]): Record<string, string> => ({
  [allClasses]: allClasses,
  ...Object.fromEntries(classes.map(of => [of._id, labelOf(of)])),
})

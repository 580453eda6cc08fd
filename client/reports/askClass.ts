import { asking } from '../core/actions.ts'

/** Asks for one of these classes, given as labels by their ids. Resolves to undefined when it was cancelled. */
export const askClass = (labels: Record<string, string>) =>
  asking.choice(
    'select class',
    Object.entries(labels).map(([value, label]) => ({ value, label })),
    { missing: 'You need to select class :)' },
  )()

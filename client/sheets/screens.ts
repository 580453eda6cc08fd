/**
 * Ties the screen names that the routes use to the types of their modules. Being types, these
 * imports load nothing.
 */
export interface Screens {
  inputs: typeof import('./inputs.tsx')
  inputsCls: typeof import('./inputsCls.tsx')
  marks: typeof import('./marks.tsx')
  eventsL: typeof import('./eventsL.tsx')
}

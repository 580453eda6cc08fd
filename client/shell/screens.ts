/**
 * Ties screen names to their modules' types, without loading any module.
 */
export interface Screens {
  dashAdmin: typeof import('./dashAdmin.tsx')
  noConnection: typeof import('./noConnection.tsx')
  notFound: typeof import('./notFound.tsx')
  setLang: typeof import('./setLang.tsx')
}

/**
 * Maps screen names to the types of their modules; typeof import is erased at build time, so
 * nothing is loaded through it, and the remaining names hold the literal 'to come'.
 */
export interface Screens {
  clsHome: typeof import('./clsHome.tsx')
  dash1: typeof import('./dash1.tsx')
  roleSelectCls: typeof import('./roleSelectCls.tsx')
  roleSelectClsMsgWrite: typeof import('./roleSelectClsMsgWrite.tsx')
  roleSelectStd: typeof import('./roleSelectStd.tsx')
  schlHome: typeof import('./schlHome.tsx')
  schlDemo: 'to come'
  clsList: 'to come'
  clsOList: 'to come'
  clsInfo: 'to come'
  clsDash: 'to come'
  clsTitbits: 'to come'
  clsImage: 'to come'
  clsDemo: 'to come'
}

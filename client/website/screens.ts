/**
 * Ties the name of each screen to the type of its module. The typeof import entries are types
 * only, so nothing is loaded from here; the remaining names hold the literal type 'to come'
 * instead of a module type.
 */
export interface Screens {
  menuWebsite: typeof import('./menuWebsite.tsx')
  schoolregis: typeof import('./schoolregis.tsx')
  skl2: typeof import('./skl2.tsx')
  sklmini: typeof import('./sklmini.tsx')
  sklmkt: typeof import('./sklmkt.tsx')
  supportOrbilane: typeof import('./supportOrbilane.tsx')
  aboutOrbilane: 'to come'
  helpMain: 'to come'
  schoolnews: 'to come'
  schoolnewsSmall: 'to come'
  schlNewsofday: 'to come'
  sklWebUpd1: 'to come'
  sklWebUpd11: 'to come'
  sklWebUpd12: 'to come'
  sklWebUpd2: 'to come'
  sklWebUpd5: 'to come'
  sklWebUpdImg1: 'to come'
  sklWebUpdImg1lst: 'to come'
  sklWebUpdC1: 'to come'
  sklWebUpdC2: 'to come'
  sklWebUpdC3: 'to come'
  sklWebUpdC4: 'to come'
  sklWebUpdC5: 'to come'
  sklWebUpdC6: 'to come'
}

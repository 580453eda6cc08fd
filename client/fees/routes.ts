/*
 * Maps the addresses of fees, uniforms and the store to their screens, with the role or the
 * feature that most of them name. Pairs also name the screen on their left, and plain pages say
 * who may open them. Two entries empty the device's payment list on the way in, and two look at
 * the query before they show anything.
 */
import { staff } from '../../contract/access.ts'
import { feeOffice, keepers, tailors } from '../../contract/fees/roles.ts'
import { handedPage } from '../core/navigation/printing.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'
import { groundLData } from '../core/service/deviceStore.ts'

/** A payment starts afresh from the list and at the desk: what was chosen for an earlier one is dropped. */
const dropChosen = async () => {
  // Entering a page can be the first thing that a visit does, so the store is opened before
  // anything is removed from it.
  await groundLData.open()
  // No user is named here, so the lists of all accounts on this device go, not just that of the
  // one signed in.
  await groundLData.remove({ type: 'payprocess' })
}

/** An address that names no order leads home. One whose order can't be read tells the payer so. */
function handOff(path: string, screen: string): Route {
  const route = page(path, { screen, who: 'anyone' })
  // Only the presence of parm is tested, so an empty or garbled one still reaches the screen,
  // which can then explain itself. Everything else stays as page made it; show alone is replaced.
  return { ...route, show: at => ('parm' in at.query ? route.show(at) : '/') }
}

/**
 * Where chosenIn is given, the page depends on a choice made elsewhere: /invcodeone names
 * /invcode, whose list links to it as the detail.
 */
export const routes: Route[] = [
  pair('/stdFeeInfo/', { left: 'stdHome', screen: 'stdFee', feature: 'fees', enter: dropChosen }),
  pair('/stdFeeInfoOne/:record', { about: 'student', left: 'stdFee', screen: 'stdFeeOne', feature: 'fees' }),
  pair('/stdFeeInfoOnePay', {
    about: 'student',
    chosenIn: '/stdFeeInfo',
    left: 'stdFeeOne',
    screen: 'stdFeeOnePay',
    feature: 'fees',
  }),
  handedPage('/stdShowFeeRecipt', { screen: 'stdShowFeeRecipt' }),
  pair('/clsfeerep', { left: 'clsHome', screen: 'clsfeerep', feature: 'familyIds', who: staff }),

  // To a payment gateway and back. A gateway may open these where nobody is signed in.
  handOff('/stdfeechkout', 'stdFeePayCC'),
  handOff('/stdfeechkoutbill', 'stdFeePayBILL'),
  page('/stdfeechkoutredirect', { screen: 'stdFeePayCCRet', who: 'anyone' }),
  page('/stdfeechkoutredirectfail', { screen: 'stdFeePayCCRetFail', who: 'anyone' }),
  page('/stdfeechkoutredirectfailbill', { screen: 'stdFeePayBillRetFail', who: 'anyone' }),

  page('/mfee', { screen: 'menuFee', who: feeOffice }),
  page('/feemgmt', { screen: 'studentFee', who: feeOffice, otherwise: 'home', perhaps: 'student', enter: dropChosen }),
  page('/feetemplate', { perhaps: 'record', screen: 'feeTemplateUpd', who: feeOffice, otherwise: 'home' }),
  page('/feeRep', { screen: 'feeRep', who: feeOffice, otherwise: 'home' }),
  page('/repPayrec', { screen: 'repPayrec', who: feeOffice }),

  page('/muniform', { screen: 'menuUniform', who: tailors }),
  page('/uniformcode', { screen: 'uniformCode', who: tailors }),
  pair('/uniformentry', {
    perhaps: 'record',
    left: 'stdHome',
    screen: 'uniformEntryshort',
    feature: 'uniformOrders',
    otherwise: 'home',
  }),
  page('/dressrep', { screen: 'uniformRep', who: tailors }),
  page('/dressmgmt', { perhaps: 'student', screen: 'uniformMgmt', who: tailors }),
  page('/measurerep', { screen: 'measureRep', who: tailors }),
  page('/measuremgmt', { perhaps: 'class', screen: 'measureMgmt', who: tailors }),

  page('/minv', { screen: 'menuInv', who: keepers }),
  page('/invcode', { screen: 'invCode', who: keepers }),
  page('/invcodeone', { screen: 'invCodeDetail', who: keepers, chosenIn: '/invcode' }),
  page('/invMasterReport', { screen: 'invMaster', who: keepers }),
  page('/invOut', { screen: 'invOut', who: keepers, perhaps: 'student' }),
]

/**
 * Ties screen names to the types of their modules; its keys are names that routes.ts gives as
 * screen, so the two must be changed together. The imports are types only, so naming a module here
 * loads nothing.
 */
export interface Screens {
  menuFee: typeof import('./menuFee.tsx')
  menuInv: typeof import('./menuInv.tsx')
  menuUniform: typeof import('./menuUniform.tsx')
  stdFee: 'to come'
  stdFeeOne: 'to come'
  stdFeeOnePay: 'to come'
  stdShowFeeRecipt: 'to come'
  clsfeerep: 'to come'
  stdFeePayCC: 'to come'
  stdFeePayBILL: 'to come'
  stdFeePayCCRet: 'to come'
  stdFeePayCCRetFail: 'to come'
  stdFeePayBillRetFail: 'to come'
  studentFee: 'to come'
  feeRep: 'to come'
  repPayrec: 'to come'
  uniformCode: 'to come'
  uniformEntryshort: 'to come'
  uniformRep: 'to come'
  uniformMgmt: 'to come'
  measureRep: 'to come'
  measureMgmt: 'to come'
  invCode: 'to come'
  invCodeDetail: 'to come'
  invMaster: 'to come'
  invOut: 'to come'
}

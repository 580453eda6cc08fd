import { id, method, publication, school, unheeded } from '../args.ts'

export const methods = {
  /** Works out what every student of the school owes, from the fee templates of the classes. */
  createFeeList: method([school, unheeded]),
  /** Works out what the school's store holds, from what came in and went out. */
  calcInventory: method([school]),
  /** Books the payment that a request to the office reports, once. */
  addPayUpd: method([id, unheeded]),
}

export const publications = {
  feetemplate: publication([]),
}

export interface FeesMethods {
  /** Works out what every student of the school owes, from the fee templates of the classes. */
  createFeeList(school: string, userId: string): void
  /** Works out what the school's store holds, from what came in and went out. */
  calcInventory(school: string): void
  /** Books the payment that a request to the office reports, once. */
  addPayUpd(requestId: string, userId: string): void
}

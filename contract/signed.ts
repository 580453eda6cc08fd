/** Who wrote a record first and last: the accounts, and their numbers in the school where they are employees'. */
export interface Signed {
  creationUId?: string
  creationId?: string
  creationBy?: string
  creationDate?: Date
  modiUId?: string
  modiId?: string
  modiBy?: string
  modiDate?: Date
}

/** Said to people: the request can't or won't be served. */
export class Refused extends Error {
  constructor(
    text = 'You are not authorised',
    readonly refused = true,
  ) {
    super(text)
  }
}

/** Says what is wrong with a request that the asker has every right to make. */
export const wrong = (text: string) => new Refused(text, false)

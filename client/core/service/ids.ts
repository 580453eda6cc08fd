const letters = '23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz'

/** An id that no other device will think of. */
export const newId = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(17)), byte => letters[byte % letters.length]).join('')

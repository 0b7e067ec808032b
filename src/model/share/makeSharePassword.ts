const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'

/** Four letters or digits, short enough to be told. The server limits the tries. */
export const makeSharePassword = (): string =>
  Array.from(crypto.getRandomValues(new Uint32Array(4)), (number) => letters[number % letters.length]).join('')

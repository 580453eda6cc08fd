/**
 * Ids are made of class names and of numbers that people type, in any script, so nearly every character may stand in one.
 * Control characters may not: a zero byte parts a key on disk, and a line break a line of a log or a mail.
 */
export const isId = (value: unknown): value is string =>
  typeof value === 'string' && /^[^\p{Cc}\p{Cs}\p{Zl}\p{Zp}]{1,300}$/u.test(value)

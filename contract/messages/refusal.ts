import dayjs from 'dayjs'

/** The line that a refused message carries. */
export const refusal = (reason: string, userName = '', at: Date) =>
  `Reason: ${reason} by:${userName} ${dayjs(at).format('MMM D, YYYY h:mm A')}`

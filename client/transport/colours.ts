export const green = '#1f845a'
export const red = '#c9372c'

/** Stops and vehicles on the maps of lists. */
export const redDot = { dot: '#fc0505', radius: 7 }

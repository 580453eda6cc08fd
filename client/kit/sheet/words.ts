/**
 * Wording that reports a load and asks for a check.
 */
export const loaded = 'Data Loaded. Please check using "Load Application Data" to see if all data is loaded!'

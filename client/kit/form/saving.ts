/** What the forms say once they are saved, and before the reason when they aren't. */
export const saving = { done: 'Updated. ', failed: 'Looks like there is a problem ! ' }

export const notAllSaved = 'What you changed while it was being sent is not saved yet.'

/** What the forms say once they are saved, and before the reason when they aren't. */
export const saving = { done: 'Updated. ', failed: 'Looks like there is a problem ! ' }

export const notAllSaved = 'What you changed while it was being sent is not saved yet.'

/** Said with the reason why something can't be saved any more, where what was entered still stands. */
export const forCopying = 'What you entered is not saved. It is still here, so that you can copy it.'

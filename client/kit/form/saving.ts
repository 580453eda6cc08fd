/** What the forms say once they are saved, and before the reason when they aren't. */
export const saving = { done: 'Updated. ', failed: 'Looks like there is a problem ! ' }

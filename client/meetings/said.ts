/** What the forms of this feature say when they are saved, and when they aren't. */
export const saying = (done: string, title = 'Success!') => ({
  done,
  title,
  failed: 'Looks like there is a problem ! ',
})

import { oneOf } from './args.ts'

/**
 * Why somebody alters what is on record. A slip was never so: what followed from it goes along, also weeks later. A change
 * holds from now on, and leaves the past as it was. Where money, rights or a child's place hang on it, the screen asks.
 */
export type Meant = 'slip' | 'change'
export const meant = oneOf('slip', 'change')

/** What the two mean where a form and a sheet alter the same. */
export const meanings = {
  subject: {
    change: 'It has a new name from now on. Classes take it over when their subjects are next saved.',
    slip: 'It was misspelt. Classes, their work and marks are corrected too.',
  },
  term: {
    change: 'It has a new name from now on. Classes take it over when their terms are next saved.',
    slip: 'It was misspelt. Classes and marks are corrected too.',
  },
  badge: {
    change: 'It is another badge from now on. What was given stays as it is.',
    slip: 'It was entered wrongly. What was given is corrected, and the points with it.',
  },
  leaveType: {
    change: 'It is so from now on. Employees have it when it is next loaded to all.',
    slip: 'It was entered wrongly. What employees have of it is corrected too.',
  },
  charge: {
    change: 'It changes now. Months that have begun keep the old charge.',
    slip: 'It was entered wrongly. Earlier months are charged anew.',
  },
  stop: {
    change: 'Gets on there from now on. Months that have begun keep what they cost.',
    slip: 'Was entered wrongly. What has begun is charged anew as well.',
  },
  fees: {
    change: 'It is so from now on. What has begun stays as it was charged.',
    slip: 'It was entered wrongly. What has begun is charged anew as well.',
  },
  admission: {
    change: 'The school admits for another year from now on. Earlier applications keep theirs.',
    slip: 'The year was wrong. The applications since the opening day are corrected too.',
  },
  id: {
    change: 'Its owner’s access ends. Only the school can give it again.',
    slip: 'It was misspelt or is lost, and the same person gets another one.',
  },
  owner: {
    change: 'The access ends now. Only the school can give it again.',
    slip: 'It was entered wrongly: the account was never theirs. What it asked for goes too, what it changed stays.',
  },
  contact: {
    change: 'Somebody else is in that place now. User ids and an ended access stay the former person’s.',
    slip: 'It is the same person, who is called otherwise now or was misspelt.',
  },
  family: {
    change: 'It has changed, and changes there too.',
    slip: 'It was wrong here alone. There it stays.',
  },
  tag: {
    change: 'It is no longer used from today.',
    slip: 'It was given to the wrong person. Where it was seen goes to whoever gets it next.',
  },
  message: {
    change: 'It is over. Its readers aren’t told.',
    slip: 'It doesn’t hold any more, or was wrong. Whoever has had it is told.',
  },
  return: {
    change: 'Comes back now, and is in no class or group yet.',
    slip: 'Never left: is back in all classes and groups.',
  },
} satisfies Record<string, Record<Meant, string>>

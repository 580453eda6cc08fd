import { expect } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { StudentLeaves } from '../../contract/attendance/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { sampleSchool } from '../testing.ts'
import { addAccount } from './credentials.ts'

type School = ReturnType<typeof sampleSchool>
export type Person = Awaited<ReturnType<School['as']>>

/** What a request for access says of whoever asks. The server knows better. */
export const request = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }
export const secret = 'a secret'

/** The families of a test's school, and how their members come in. */
export function familiesIn({ store, as, sentTo }: School) {
  const roleOf = (username: string) => store.first(RoleRecords, { userId: store.first(Accounts, { username })!._id })
  /** Whether somebody who signs in gets to see the student, or belongs to the school at all. */
  async function sees(username: string, key: string) {
    const person = await as(username)
    const isShown = person.subscribe('studentone', key)
    expect(person.holds(RoleRecords).length > 0).toBe(isShown)
    return isShown
  }

  /** Asks for the code that goes to a number or an address, and hands it in if one has come. Answers what was said to that. */
  async function show(person: Person, way: string) {
    const before = sentTo(way).length
    const to = way.includes('@') ? { emailCheck: way } : { mobileCheck: way }
    await person.call('accessOne', { ...request, optionType: 'opt2', accessType: 'opt1', ...to })
    const [letter] = sentTo(way)
    const accessCode = sentTo(way).length > before && letter!.body.match(/code is (\S+)\./)?.[1]
    // As telephones write a first letter.
    const typed = accessCode && accessCode[0]!.toUpperCase() + accessCode.slice(1)
    return typed ? person.call('accessOne', { ...request, optionType: 'opt1', accessCode: typed }) : undefined
  }

  /** The same for somebody new. */
  async function join(username: string, address: string) {
    if (!store.first(Accounts, { username })) await store.change(() => addAccount(store, { username }))
    const person = await as(username)
    await show(person, address)
    return person
  }

  let families = 1050
  /** A child of separated parents, whom the office knows as Usha and Mohan. */
  async function familyOf(more: object = {}) {
    const id = `S${families++}`
    const mails = ['usha', 'mohan'].map(name => `${name}.${id}@home.example`.toLowerCase()) as [string, string]
    const contact = [
      { name: 'Usha Rao', mailID: mails[0], mobileNo: '9848022330', ...more },
      { name: 'Mohan Rao', mailID: mails[1], mobileNo: '9848022331', ...more },
    ]
    const office = await as('principal')
    await office.update(Schools, 'GRN', { set: { optSklPStudentInfo: true } })
    const key = `GRN-${id}`
    for (const { userId } of store.find(RoleRecords, { schoolId: 'GRN', parentOf: id }))
      await office.call('deleteUsrInSchool', store.need(Accounts, userId).username!, 'slip')
    await office.update(Students, key, { set: { contact, studentMobileNo: '', mailID: '' } })
    const student = () => store.need(Students, key)
    const [usha, mohan] = student().contact!.map(each => each._id!) as [string, string]
    return { office, key, id, mails, student, usha, mohan }
  }

  let ahead = 100
  /** What somebody signs at the school. */
  async function signature(of: Person, studentID: string) {
    const day = dateOf(addDays(today(), ahead++))
    const selectClass = [store.need(Students, studentID).currClasses!.find(each => each.type === 'Main')!.classId!]
    const leaveNote = `Leave ${ahead}`
    await of.call('leaveStudentApply', { studentID, selectClass, leaveNote, leaveStartDate: day, leaveEndDate: day })
    return store.first(StudentLeaves, { leaveNote })!.creationBy
  }

  /** The first sign-in with an id that the office has made, and who the office says it is. */
  async function firstSignIn(office: Person, username: string, key: string, who?: string) {
    await office.call('addUsrCls', username, '', secret, key, '', 'Parent', 'GRN')
    const person = await as(username)
    await person.call('changePassword', secret, 'my own words')
    if (who) await office.call('setOwner', store.first(Accounts, { username })!._id, key, who)
    return person
  }

  return { roleOf, sees, show, join, familyOf, signature, firstSignIn }
}

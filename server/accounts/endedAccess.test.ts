/*
 * Acts out what user ids, codes, mails and pick-up persons still do once the office has ended
 * somebody's access, and once it has given it again. What decides for a family is accessEnded on
 * the student, a list of contact ids. Ending by roles or by user id has to arrive there too, so it
 * must be known first which contact an account belongs to: by a first sign-in with a contact, by
 * setOwner or by a code. The tests share one school and its records stay, so families are made
 * anew and their key goes into the user names.
 */
import { describe, expect, test } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { familyReach } from '../../contract/people/reach.ts'
import { Schools, SmsGateways } from '../../contract/setup/kinds.ts'
import { PickUpPersons } from '../../contract/transport/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { addAccount } from './credentials.ts'
import { familiesIn, type Person, request, secret } from './testing.ts'

const school = sampleSchool()
const { store, as, sentTo, classNamed } = school
/**
 * Of what familyOf returns, mails[0] belongs to the contact usha and mails[1] to mohan; their
 * usual numbers end in 330 and 331 in the same order. The expectations below rest on these places.
 */
const { roleOf, sees, show, join, familyOf, signature, firstSignIn } = familiesIn(school)

/**
 * Gives each of the three runs below a mailbox of its own, so that sentTo(mailID) finds no mail of
 * an earlier run.
 */
let mailboxes = 0

describe('when the office ends the access of a parent', () => {
  test.each([
    [
      'from the roles',
      async (office: Person, username: string) => {
        const { alist, ...role } = roleOf(username)!
        // The word 'change' carries the ending over to the contact. Without it, deleting an id
        // leaves accessEnded unset, as a later test shows.
        await office.call('users.roleUpdate', { ...role, parent: false, parentOf: [] }, undefined, 'change')
      },
    ],
    ['with the user id', (office: Person, username: string) => office.call('deleteUsrInSchool', username, 'change')],
    [
      'on the child’s page',
      (office: Person, _: string, { key, mohan }: { key: string; mohan: string }) =>
        office.update(Students, key, { addToSet: { accessEnded: mohan } }),
    ],
  ])(
    '%s, that one gets nothing more, and the other loses nothing',
    async (_, end) => {
      const mailID = `both${mailboxes++}@home.example`
      const family = await familyOf({ mailID })
      const { office, key, id, usha, mohan, student } = family
      const [father, mother] = [`father ${key}`, `mother ${key}`]
      await firstSignIn(office, father, key, mohan)
      await firstSignIn(office, `again ${key}`, key)
      // This is a second id of the same father. The ending names only the first one, yet has to
      // close both, since they share the contact id.
      await office.call('setOwner', store.first(Accounts, { username: `again ${key}` })!._id, key, mohan)
      await firstSignIn(office, mother, key, usha)
      await office.call('renameUsrInSchool', mother, mother, mailID)
      await end(office, father, family)
      // Both parents read the one mailbox, so ending his access stops the mails there for her as
      // well: no address is left, only her number.
      expect(familyReach(student())).toEqual({ mails: [], mobiles: ['9848022330'] })
      expect([await sees(`again ${key}`, key), await sees(mother, key)]).toEqual([false, true])
      const mothers = store.first(Accounts, { username: mother })!._id
      expect(sentTo(mothers).filter(each => each.body.includes(`nothing more to ${mailID}`))).toHaveLength(1)
      // No code goes there any more.
      await join(`back ${key}`, mailID)
      expect(roleOf(`back ${key}`)).toBeUndefined()
      // The mother's account has had this address since it was renamed, and still no link for a
      // new password goes there, because the father would read it too.
      await (await as()).call('forgotPassword', mailID)
      expect(sentTo(mailID).filter(each => /code is|token=/.test(each.body))).toEqual([])
      const others = student().contact!.filter(each => each._id !== mohan)
      // With his entry deleted, nothing on record would say that the mailbox is also his, while
      // her entry would go on bringing codes there. That is why the change is refused.
      await expect(office.update(Students, key, { set: { contact: others } })).rejects.toThrow('would get codes')

      // Emptying the list gives the access again: the second id sees the child without new roles,
      // and the code that brought nothing before now lets the other one in.
      await office.update(Students, key, { set: { accessEnded: [] } })
      expect(await sees(`again ${key}`, key)).toBe(true)
      await join(`back ${key}`, mailID)
      expect(roleOf(`back ${key}`)).toMatchObject({ parentOf: [id] })
    },
    20_000,
  )

  test('it says first whose the user id is, and hears at once that nobody is left', async () => {
    const { office, key, mohan, usha } = await familyOf({ mobileNo: '9848022339', mailID: '' })
    const username = `unknown ${key}`
    await firstSignIn(office, username, key)
    // An ending is noted by contact id, and this account has none yet. Once setOwner has named the
    // father, the same call goes through.
    await expect(office.call('deleteUsrInSchool', username, 'change')).rejects.toThrow('Nobody knows yet')
    await office.call('setOwner', store.first(Accounts, { username })!._id, key, mohan)
    await office.call('addUsrCls', `unused ${key}`, '', secret, key, '', 'Parent', 'GRN')
    await office.call('deleteUsrInSchool', username, 'change')
    expect(store.need(Students, key).accessEnded).toEqual([mohan])
    expect(sentTo('user-principal').some(each => each.body.includes('Nobody of the family of'))).toBe(true)
    // Nobody had used this one.
    await office.call('deleteUsrInSchool', `unused ${key}`, 'change')
    // Unlike the used id above, this one could be deleted with 'change' before anybody had said
    // whose it was, and the mother isn't taken for its owner.
    expect(store.need(Students, key).accessEnded).not.toContain(usha)

    await firstSignIn(office, `leaver ${key}`, key)
    // The last day was yesterday, so the child has left already. For such a child the id can be
    // deleted although its owner is unknown, where the same call was refused above.
    await office.call('exitStd', { idSelected: key, lastDate: dateOf(addDays(today(), -1)) })
    await office.call('deleteUsrInSchool', `leaver ${key}`, 'change')
  })

  test('and hears of a family with a number alone, where the school sends no text messages, but not as its child is entered', async () => {
    const { office, key, student } = await familyOf({ mailID: '' })
    const told = () => sentTo('user-principal').filter(each => each.body.includes('Nobody of the family of')).length
    const gateway = store.first(SmsGateways, { schoolId: 'GRN', code: 'SMS' })!
    // Without the gateway a number alone reaches nobody, so a family without mail addresses counts
    // as not reached at all.
    await store.change(() => store.withoutRules.remove(SmsGateways, gateway._id))
    const before = told()
    await office.update(Students, key, { set: { contact: [] } })
    await office.update(Students, key, { set: { contact: [{ mobileNo: '9848022330' }] } })
    // Entering such a family is no reason to tell the office; only the ending further down raises
    // the count, by one.
    expect(told()).toBe(before)

    await office.update(Students, key, {
      set: { contact: [{ name: 'Mohan Rao', mobileNo: '9848022331' }] },
    })
    // The contact was sent without an id and got one when it was stored, so it has to be read back
    // before it can be named.
    const father = student().contact![0]!._id!
    await firstSignIn(office, `alone ${key}`, key, father)
    await office.update(Students, key, { addToSet: { accessEnded: father } })
    // Put back before the last comparison, so the tests that follow have the gateway even when
    // that comparison fails.
    await store.change(() => store.withoutRules.put(SmsGateways, gateway))
    expect(told()).toBe(before + 1)
  })

  test('no roles bring it back, by the old user id or another: that takes the press on the child’s page', async () => {
    const { office, key, id, mohan } = await familyOf()
    const father = { schoolId: 'GRN', oDate: new Date(), parent: true, parentOf: [id] }
    // The same roles go to either account. Whether they are refused depends on whose contact the
    // account is noted as, not on its user name.
    const give = (username: string) =>
      office.call('users.roleUpdate', { ...father, userId: store.first(Accounts, { username })!._id })
    await firstSignIn(office, `father ${key}`, key, mohan)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    await expect(give(`father ${key}`)).rejects.toThrow('The access of Mohan Rao')

    await office.call('addUsrCls', `again ${key}`, '', secret, key, '', 'Parent', 'GRN')
    const { _id } = store.first(Accounts, { username: `again ${key}` })!
    // Naming the father as owner of a new id is allowed, but the answer says that it opens
    // nothing, and the roles are refused as for his old one.
    expect(await office.call('setOwner', _id, key, mohan)).toContain('It opens nothing of')
    await expect(give(`again ${key}`)).rejects.toThrow('The access of Mohan Rao')

    await office.update(Students, key, { set: { accessEnded: [] } })
    await give(`father ${key}`)
    expect(roleOf(`father ${key}`)).toMatchObject({ parentOf: [id] })
  })

  test('nobody lets that one in by another way, but for the office on the child’s page', async () => {
    const { office, key, usha, mohan } = await familyOf()
    const unused = `unused ${key}`
    await office.call('addUsrCls', unused, '', secret, key, '', 'Parent', 'GRN')
    const father = await firstSignIn(office, `father ${key}`, key, mohan)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    // His session was open when the access ended, and it holds no role record any more: the ending
    // doesn't wait for the next sign-in.
    expect([father.holds(RoleRecords), await sees(`father ${key}`, key)]).toEqual([[], false])

    // The paper with the class's other id, of which nobody has said whose it is.
    await office.call('resetUsrInSchool', ['another one', 'another one'], unused)
    await (await as(unused)).call('changePassword', 'another one', 'my own words')
    // While one parent's access is ended, an id that may be his opens nothing. It stands among the
    // open owners until the office names the mother.
    expect(await sees(unused, key)).toBe(false)
    const open = (await office.call('openOwners')).find(each => each.username === unused)!
    await office.call('setOwner', open.userId, key, usha)
    expect(await sees(unused, key)).toBe(true)
  })

  test('a user id of which nobody knows whose it is opens nothing, until a code to another parent shows it', async () => {
    const { office, key, mails, usha, mohan } = await familyOf()
    const username = `unknown ${key}`
    const person = await firstSignIn(office, username, key)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    const { _id } = store.first(Accounts, { username })!
    expect([await sees(username, key), sentTo(_id)[0]!.body]).toEqual([false, expect.stringContaining('opens nothing')])
    await show(person, mails[1])
    // The code to the father's address only shows that the person reads his mailbox, and that way
    // is closed. The one to the mother's address notes her as the owner.
    expect(await sees(username, key)).toBe(false)
    await show(person, mails[0])
    expect([await sees(username, key), store.need(Accounts, _id).contactIds]).toEqual([true, { [key]: usha }])
  })

  test('whom he let collect the child no longer may, until he has access again', async () => {
    const { office, key, mails, mohan } = await familyOf()
    await office.update(Schools, 'GRN', { set: { optSklPStudentPickInfo: true } })
    const father = await join(`mohan ${key}`, mails[1])
    await father.call('pickR1', {
      pickPersonName: 'Uncle',
      pickPersonRel: 'Relative',
      pickPersonPhno: '9848022338',
      pickUpType: 'all',
      schoolId: 'GRN',
      studentId: key,
      creationDate: new Date(),
      oDate: new Date(),
    } as never)
    // The pick-up person stays on record and only its status follows the father's access: false
    // while his id is in the list, true again once the list is empty.
    for (const [accessEnded, mayCollect] of [
      [[mohan], false],
      [[], true],
    ] as const) {
      await office.update(Students, key, { set: { accessEnded: [...accessEnded] } })
      expect(store.first(PickUpPersons, { studentID: key })!.pickup.status).toBe(mayCollect)
      expect(await sees(`mohan ${key}`, key)).toBe(mayCollect)
    }
  })
})

test('an id that is deleted without a word on its owner ends nobody’s access', async () => {
  const { office, key, mohan, mails, student } = await familyOf()
  await firstSignIn(office, `father ${key}`, key, mohan)
  // Here 'change' is missing, so the father's contact stays as it was and a code to his address
  // lets him in under another id.
  await office.call('deleteUsrInSchool', `father ${key}`)
  expect(student().accessEnded).toBeUndefined()
  await join(`again ${key}`, mails[1])
  expect(await sees(`again ${key}`, key)).toBe(true)
})

test('nobody reads the number of the other parent where he may be the one who has lost the access', async () => {
  const [one, other] = [await familyOf(), await familyOf()]
  const { office, usha, mohan, student } = one
  const username = `either of them ${one.key}`
  const person = await firstSignIn(office, username, one.key)
  const { alist, ...role } = roleOf(username)!
  await office.call('users.roleUpdate', { ...role, parentOf: [one.id, other.id] })
  await office.update(Students, one.key, { addToSet: { accessEnded: mohan } })
  // The mother gets a new number after the ending. The account may be the father's, so offering it
  // as a way for codes would show it to him.
  const contact = student().contact!.map(each => (each._id === usha ? { ...each, mobileNo: '9848066611' } : each))
  await office.update(Students, one.key, { set: { contact } })
  const ways = (await person.call('codeWays')).map(each => each.value)
  // For the other child no access has ended, so its mother's address is still offered: the silence
  // holds for each child by itself.
  expect([ways.includes('9848066611'), ways.includes(other.mails[0])]).toEqual([false, true])
})

test.each(['studentMobileNo', 'mailID'] as const)(
  'whose access has ended gets no code as the child, whose %s is his',
  async field => {
    const { office, key, mails, mohan, student } = await familyOf()
    // The child's own field gets the very address or number of the father, so a code meant for the
    // child would reach him.
    const way = field === 'mailID' ? mails[1] : '9848055511'
    const contact = student().contact!.map(each => (each._id === mohan ? { ...each, mobileNo: '9848055511' } : each))
    await office.update(Students, key, { set: { contact, [field]: way } })
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    await store.change(() => addAccount(store, { username: `as child ${way}` }))
    const to = field === 'mailID' ? { emailCheck: way } : { mobileCheck: way }
    const ask = { ...request, optionType: 'opt2', accessType: 'opt3', ...to } as const
    await (await as(`as child ${way}`)).call('accessOne', ask)
    expect(sentTo(way).filter(each => each.body.includes('code is'))).toEqual([])
    const others = contact.filter(each => each._id !== mohan)
    await expect(office.update(Students, key, { set: { contact: others } })).rejects.toThrow('would get codes')
  },
)

describe('the same holds', () => {
  test('for twins, whose parents are reached alike', async () => {
    const [one, other] = [await familyOf(), await familyOf()]
    // The second child's contacts keep their own ids and take over only the addresses, place by
    // place. One father is thus two contact ids, and deleting his id once has to end both, each on
    // its own child.
    const contact = other.student().contact!.map((each, place) => ({ ...each, mailID: one.mails[place]! }))
    await one.office.update(Students, other.key, { set: { contact } })
    const father = await join(`father of ${one.key}`, one.mails[1])
    expect(roleOf(`father of ${one.key}`)!.parentOf).toEqual([one.id, other.id])
    expect([await signature(father, one.key), await signature(father, other.key)]).toEqual(['Mohan Rao', 'Mohan Rao'])
    await one.office.call('deleteUsrInSchool', `father of ${one.key}`, 'change')
    for (const { student, mohan } of [one, other]) {
      expect(student().accessEnded).toEqual([mohan])
      expect(familyReach(student()).mails).toEqual([one.mails[0]])
    }
  })

  test('for a father who keeps the access to one of two, of whom nobody says that he has the other’s again', async () => {
    const [one, other] = [await familyOf(), await familyOf()]
    const { office } = one
    const username = `father of two ${one.key}`
    await firstSignIn(office, username, one.key, one.mohan)
    const { alist, ...role } = roleOf(username)!
    const both = { ...role, parentOf: [one.id, other.id] }
    await office.call('users.roleUpdate', both)
    await office.call('setOwner', role.userId, other.key, other.mohan)
    await firstSignIn(office, `mother of ${one.key}`, one.key, one.usha)
    await office.update(Students, one.key, { addToSet: { accessEnded: one.mohan } })
    await office.call('users.roleUpdate', both)
    const { _id } = store.first(Accounts, { username: `mother of ${one.key}` })!
    // Her account is younger than the father's roles for both children, so such a mail could only
    // come from the ending or from saving the same roles once more. Neither gives him the first
    // child again.
    expect(sentTo(_id).filter(each => each.body.includes('can see the pages'))).toEqual([])
  })

  test('for a child with a user id of its own, which the office ends and gives again', async () => {
    const { office, key, id, usha, mohan } = await familyOf()
    const mother = await firstSignIn(office, `mother ${key}`, key, usha)
    const give = async (username: string) => {
      await office.call('addUsrCls', username, '', secret, key, '', 'Student', 'GRN')
      const child = await as(username)
      await child.call('changePassword', secret, 'my own words')
      return child
    }
    expect(await signature(await give(`child ${key}`), key)).toBe(store.need(Students, key).studentName)
    await office.call('deleteUsrInSchool', `child ${key}`, 'change')
    // Ending the child's own id leaves the parents alone: the mother still signs under her own
    // name.
    expect(await signature(mother, key)).toBe('Usha Rao')
    await give(`again ${key}`)
    await office.call('setOwner', store.first(Accounts, { username: `mother ${key}` })!._id, key, usha)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    // Whoever helped a small child to its user id knows the password.
    const mothers = store.first(Accounts, { username: `mother ${key}` })!._id
    expect(sentTo(mothers)[0]!.body).toContain(`that of again ${key}, the child’s own`)
    await office.update(Students, key, { addToSet: { accessEnded: usha } })
    // It holds the other way round too: with both parents ended, the child's id still has its
    // role, while the mother's opens nothing.
    expect([roleOf(`again ${key}`)!.studentId, await sees(`mother ${key}`, key)]).toEqual([id, false])
  })

  test('to his only child so far, he still gets in by a code for the next one', async () => {
    const [{ office, key, mohan }, next] = [await familyOf(), await familyOf()]
    const username = `father of a second ${key}`
    await firstSignIn(office, username, key, mohan)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    await join(username, next.mails[1]!)
    // Only the next child is on his list. The code proves him a parent there and doesn't bring
    // back the first one.
    expect(roleOf(username)!.alist!.addInfo!.stdlistKey).toEqual([next.key])
  })

  test('to one of two children by a slip, the list of his children doesn’t give it again', async () => {
    const [{ office, key, mohan, id }, other] = [await familyOf(), await familyOf()]
    const username = `father of both ${key}`
    await firstSignIn(office, username, key, mohan)
    const { alist, ...role } = roleOf(username)!
    // Each call carries 'change', so leaving a child out of parentOf ends his access to it, and
    // adding it later isn't enough to undo that.
    const give = (...parentOf: string[]) => office.call('users.roleUpdate', { ...role, parentOf }, undefined, 'change')
    await give(id, other.id)
    await office.call('setOwner', role.userId, other.key, other.mohan)
    await give(other.id)
    expect(await sees(username, other.key)).toBe(true)
    await expect(give(id, other.id)).rejects.toThrow('press “Give access again”')
    await office.update(Students, key, { set: { accessEnded: [] } })
    await give(id, other.id)
    expect(await sees(username, key)).toBe(true)
  })
})

test('a suspended teacher whose address stays on record doesn’t let herself in again', async () => {
  const office = await as('principal')
  const mailID = 'suspended@school.example'
  await office.update('Teacher', 'GRN-E104', { set: { mailID } })
  // Nobody has ever come with this one.
  await office.call('usrInSchool', ['her second', '', secret])
  const { _id: _, alist, ...role } = roleOf('teacher')!
  await office.call('users.roleUpdate', { ...role, userId: store.first(Accounts, { username: 'her second' })!._id })
  // Roles with none of them set suspend the teacher: the account stays, and so does the address on
  // the employee's record, to which a code can still go.
  await office.call('users.roleUpdate', { userId: 'user-teacher', schoolId: 'GRN', oDate: new Date() })
  const teacher = await join('teacher', mailID)
  // A code to an address on record could bring the employee's roles back. The refused call shows
  // that it doesn't, even though a second id was given the same roles before.
  await expect(teacher.call('absCheck', 'GRN', classNamed('5')._id, today(), 'None', 'None')).rejects.toThrow()
})

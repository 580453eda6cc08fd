/*
 * Checks how changes to a child's contacts travel between parents and office. What a parent
 * changes is kept as a proposal beside the contacts in force, and the office confirms it by
 * writing the proposed contacts, or dismisses it by emptying the list. Until then letters and
 * access go by the old contacts. The last two tests follow a change on to the records of other
 * children in the family. Most tests make their own family, so they share the school but not the
 * student.
 */
import { describe, expect, test } from 'vitest'
import { Accounts } from '../../contract/accounts/kinds.ts'
import { changesOf, contactsIn } from '../../contract/people/contacts.ts'
import { Students } from '../../contract/people/kinds.ts'
import { familyReach } from '../../contract/people/reach.ts'
import { familiesIn } from '../accounts/testing.ts'
import { newId } from '../core/records/records.ts'
import { sampleSchool } from '../testing.ts'

const school = sampleSchool()
const { store, as, sentTo } = school
const { roleOf, join, familyOf, signature } = familiesIn(school)

describe('what others change of a child’s contacts waits for the office', () => {
  test('so one parent neither silences the other nor becomes the other', async () => {
    const { office, key, mails, student } = await familyOf()
    // Each parent signs up with the address on the child's record, which is what links the account
    // to the child.
    const [mother, father] = [await join(`usha ${key}`, mails[0]), await join(`mohan ${key}`, mails[1])]
    const { contact } = student()
    const mine = 'also.mohans@home.example'
    const [first, second] = contact!
    const reached = familyReach(student())
    // The father puts his own address in the mother's place. If this held at once, he would get
    // her letters and she would get none.
    await father.update(Students, key, {
      set: { contact: [{ ...first!, mailID: mine, mobileNo: '1234567890' }, second!] },
    })
    // Somebody now signs up with the address that was merely proposed. It must not open the
    // child's record, so the account gets no role.
    await join('mohan.as.usha', mine)
    expect([familyReach(student()), roleOf('mohan.as.usha')]).toEqual([reached, undefined])

    // A second attempt takes the mother off altogether. It replaces the first one, so the letters
    // below speak of a removal.
    await father.update(Students, key, { set: { contact: [second!] } })
    const said = 'Mohan Rao wants to change the contacts of'
    const mothers = store.first(Accounts, { username: `usha ${key}` })!._id
    for (const who of [mothers, 'user-principal']) expect(sentTo(who)[0]!.body).toContain(said)
    // The line shows her old number and address, since the father's earlier change never took
    // effect.
    expect(sentTo(mothers)[0]!.body).toContain(`Usha Rao, 9848022330, ${mails[0]}: taken off`)
    // The address that would be lost gets a letter of its own, so that its owner can object in
    // time.
    expect(sentTo(mails[0])[0]!.body).toContain('Mohan Rao wants to take this address off')
    expect([familyReach(student()), student().contact]).toEqual([reached, contact])

    // An empty list dismisses the proposal. The mother is still on the record and signs under her
    // own name.
    await office.update(Students, key, { set: { proposals: [] } })
    expect([student().contact, await signature(mother, key)]).toEqual([contact, 'Usha Rao'])
  })

  test('and strangers whose addresses somebody enters get nothing from the school', async () => {
    const { key, mails, student } = await familyOf()
    const father = await join(`mohan ${key}`, mails[1])
    // Five addresses in a single field, as one entry may list several.
    const strangers = Array.from({ length: 5 }, (_, place) => `stranger${place}@else.example`)
    const { contact = [] } = student()
    await father.update(Students, key, {
      set: { contact: [...contact, { name: 'Police', mailID: strangers.join(', ') }] },
    })
    // Sending the contacts as they stand takes the proposal back. Neither step may have sent a
    // letter to the strangers.
    await father.update(Students, key, { set: { contact } })
    expect(strangers.flatMap(each => sentTo(each))).toEqual([])
  })

  test('until it confirms them; what it changes itself meanwhile holds at once', async () => {
    const { office, key, mails, student } = await familyOf()
    const mother = await join(`usha ${key}`, mails[0])
    // Replaces one contact by its place in the list and leaves the others as they are at that
    // moment.
    const edited = (place: number, more: object) =>
      student().contact!.map((each, at) => (at === place ? { ...each, ...more } : each))
    await mother.update(Students, key, { set: { contact: edited(0, { mailID: 'new.usha@home.example' }) } })
    await office.update(Students, key, { set: { contact: edited(1, { mailID: 'new.mohan@home.example' }) } })
    // The mother's new address still waits, even though it is her own, while the office's change
    // for the father already holds.
    expect(familyReach(student()).mails).toEqual([mails[0], 'new.mohan@home.example'])
    // A parent can't empty the list either, as that would settle a matter that is the office's to
    // decide.
    await expect(mother.update(Students, key, { set: { proposals: [] } })).rejects.toThrow('not authorised')
    // Confirming means writing the proposed contacts and emptying the list in one update.
    await office.update(Students, key, { set: { ...contactsIn(student().proposals![0]!), proposals: [] } })
    // The proposal is older than the office's own change, yet confirming it doesn't bring back the
    // father's former address.
    expect(familyReach(student()).mails).toEqual(['new.usha@home.example', 'new.mohan@home.example'])
    // The account was made with the old address and keeps its access when the address on the
    // record changes.
    expect(roleOf(`usha ${key}`)).toMatchObject({ parent: true })
  })
})

// Both parents have a proposal open at the same time. Settling one must leave the other as it is.
test('what each parent would change stands under the own name, and is confirmed, replaced and taken back alone', async () => {
  const { office, key, mails, student } = await familyOf({ occu: 'Farmer' })
  const [mother, father] = [await join(`usha ${key}`, mails[0]), await join(`mohan ${key}`, mails[1])]
  const [usha, mohan] = student().contact!
  // Lists each proposal as its author followed by the changes it would make. It gives undefined
  // once no proposals are left on the record.
  const open = () => student().proposals?.map(each => [each.by, ...changesOf(student(), each)])
  const said = (name: string, number: string, mail: string) => `${name} Rao, ${number}, ${mail}`

  await mother.update(Students, key, { set: { contact: [usha!, { ...mohan!, mailID: 'ushas.own@home.example' }] } })
  // Taking the mother off is his first wish. The corrected number two lines below replaces it, and
  // his proposal then no longer touches her.
  await father.update(Students, key, { set: { contact: [mohan!] } })
  const corrected = [usha!, { ...mohan!, mobileNo: '9848022399' }]
  await father.update(Students, key, { set: { contact: corrected } })
  // The home address is no contact, so this update leaves his open proposal alone.
  await father.update(Students, key, { set: { address: 'Rose Garden' } })
  const wasMohan = said('Mohan', '9848022331', mails[1])
  expect(open()).toEqual([
    ['Usha Rao', `${wasMohan} → ${said('Mohan', '9848022331', 'ushas.own@home.example')}`],
    ['Mohan Rao', `${wasMohan} → ${said('Mohan', '9848022399', mails[1])}`],
  ])
  // His first wish caused this letter. The later ones don't repeat it.
  expect(sentTo(mails[0]).filter(each => each.body.includes('take this address off'))).toHaveLength(1)
  const [hers, his] = student().proposals!
  // Confirms his proposal and keeps hers, by writing the list with hers alone.
  await office.update(Students, key, { set: { ...contactsIn(his!), proposals: [hers!] } })
  const told = (username: string) => sentTo(store.first(Accounts, { username })!._id)[0]!.body
  for (const who of ['usha', 'mohan'])
    expect(told(`${who} ${key}`)).toMatch(/^Mohan Rao wanted .* has changed the contacts\.$/)
  expect(student().contact).toEqual(corrected)
  // Her proposal now builds on the confirmed contacts: it shows the new number ending in 399 and
  // differs just in the address.
  expect(open()).toEqual([['Usha Rao', expect.stringContaining('→ Mohan Rao, 9848022399, ushas.own')]])
  // She sends the contacts as they now stand. Nothing differs any more, so her proposal
  // disappears.
  await mother.update(Students, key, { set: { contact: corrected } })
  expect(open()).toBeUndefined()
  await mother.update(Students, key, { set: { contact: [usha!] } })
  await office.update(Students, key, { set: { proposals: [] } })
  // The office has emptied the list without changing a contact, and the letter says so to her.
  expect(told(`usha ${key}`)).toMatch(/^Usha Rao wanted .* has left the contacts as they were\.$/)
})

test('what a parent would change of the other goes to nobody whom the office puts in that place, and stays with who is only called otherwise', async () => {
  const { office, key, mails, student } = await familyOf()
  const mother = await join(`usha ${key}`, mails[0])
  const [usha, mohan] = student().contact!
  const mobileNo = '9848022399'
  // Wishes the same new number for both parents, so that each place in the proposal can be
  // followed separately.
  const wish = () =>
    mother.update(Students, key, { set: { contact: student().contact!.map(each => ({ ...each, mobileNo })) } })
  const type = (contact: object[]) => office.update(Students, key, { set: { contact } })
  await wish()
  // The same person with a longer name: the proposal takes over the name and keeps the wished
  // number.
  await type([{ ...usha, name: 'Usha Rao MA' }, mohan!])
  expect(student().proposals![0]!.contact).toMatchObject([{ name: 'Usha Rao MA', mobileNo }, { mobileNo }])
  // Another person in the father's place, though with his number and address. The wish was about
  // the father, so the proposal falls back to the number on record for Arun Nair.
  await type([student().contact![0]!, { ...mohan, name: 'Arun Nair' }])
  expect(student().proposals![0]!.contact).toMatchObject([
    { mobileNo },
    { name: 'Arun Nair', mobileNo: mohan!.mobileNo },
  ])
})

test('a parent’s new number is shown on the brother’s record too, and changes there at the office’s word', async () => {
  const [one, other] = [await familyOf(), await familyOf()]
  const [usha, mohan] = one.student().contact!
  const mobileNo = '9848055501'
  // Entered in another year.
  const brothers = [
    { name: 'Mrs. Rao', mobileNo: '9848055502' },
    { name: 'Mohan Rao', mobileNo: '+91 98480 55500', mailID: 'm@rao.example' },
  ]
  // Gives the father a number that the brother's record has too, written there with a country code
  // and spaces. The entry is recognised all the same.
  await one.office.update(Students, one.key, { set: { contact: [usha!, { ...mohan!, mobileNo: '9848055500' }] } })
  await one.office.update(Students, other.key, { set: { contact: brothers } })
  const contact = [usha!, { ...mohan!, mobileNo }]
  // A client that has yet to be asked whether the change is still meant. The call is then turned
  // down and brings an outlook of what it would do.
  const shown = await as('principal', { press: { number: newId(), ago: 0, isStillMeant: false, seen: '' } })
  const name = other.student().studentName
  await expect(shown.call('renewFamily', one.key, { set: { contact } })).rejects.toMatchObject({
    outlook: { result: [`${name}: Mohan Rao, +91 98480 55500, m@rao.example → Mohan Rao, ${mobileNo}, m@rao.example`] },
  })
  // The outlook has changed nothing on the brother's record.
  expect(other.student().contact).toMatchObject(brothers)
  await one.office.call('renewFamily', one.key, { set: { contact } })
  // Just the father's number is new. The spelling of his name, his address and the mother's entry
  // stay as they were entered there.
  expect(other.student().contact).toMatchObject([brothers[0]!, { ...brothers[1]!, mobileNo }])
})

test('a parent who moves house has the new address on the other children’s records too, and changes no contact there', async () => {
  const [one, other, neighbour] = [await familyOf(), await familyOf(), await familyOf()]
  const { contact = [] } = one.student()
  // The second child gets the same contacts and so belongs to the family. The neighbour keeps its
  // own and shares the address of the house.
  await one.office.update(Students, other.key, { set: { contact } })
  for (const { key } of [one, other, neighbour])
    await one.office.update(Students, key, { set: { address: '1 Lake Road' } })
  const father = await join(`father at home ${one.key}`, one.mails[1])
  // One change with a new address and new numbers. The address must go along to the other child,
  // the numbers must not.
  const change = { address: '2 Hill Side', contact: contact.map(each => ({ ...each, mobileNo: '9848055599' })) }
  const said = `${other.student().studentName}: 1 Lake Road → 2 Hill Side`
  expect(await father.call('renewFamily', one.key, { set: change })).toEqual([said])
  // The neighbour stays at Lake Road: living in the same house doesn't make a family.
  expect([other, neighbour].map(each => each.student().address)).toEqual(['2 Hill Side', '1 Lake Road'])
  // Compared without the ids of the entries, which may differ between the two records.
  expect(other.student()).toMatchObject({ contact: contact.map(({ _id, ...each }) => each) })
  // The new numbers don't wait there as a proposal either.
  expect(other.student().proposals).toBeUndefined()
})

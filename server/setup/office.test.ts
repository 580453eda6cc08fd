/*
 * Tries out the office's work through the calls and subscriptions of signed-in sample users, from
 * message gateways and newsletters to the operator's jobs and the turn of the year. All tests
 * share one sample store and build on its state in the order written. Emptying the gateway, for
 * one, has to come after the tests that send by it.
 */
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { rolesOf } from '../../contract/access.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { keptSecret } from '../../contract/fields.ts'
import { Notices, PublishedMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { SmsReceivers } from '../../contract/people/kinds.ts'
import { Newsletters, Schools, SmsGateways, SmsTemplates } from '../../contract/setup/kinds.ts'
import { assignRoles } from '../accounts/roleLists.ts'
import { sendShort } from '../core/outgoing/shortMessages.ts'
import { servicesOf } from '../core/signIn/passwords.ts'
import { assertSends } from '../messages/phones.ts'
import { sampleSchool } from '../testing.ts'

const { store, data, as, sentTo } = sampleSchool()

/**
 * Gives false when no letter reached the second number, otherwise its two headers, the request and
 * the template.
 */
async function sent(schoolId: string) {
  const letter = { by: 'sms', to: ['+9111', '222'], body: 'Fees & fines', template: 'payfee' } as const
  // Earlier tests leave letters to the same number. Without this count an old one would pass for a
  // new one.
  const before = sentTo('222').length
  await store.change(() => sendShort(store, schoolId, letter))
  return sentTo('222').length > before && ['Request', 'Template'].map(sentTo('222')[0]!.header)
}

it('sends short messages by the school’s own gateway and template, and lays no credential in the outbox', async () => {
  // Joining four pieces puts the mask in the three gaps between address, numbers, text and end,
  // which is where the gateway's own parts stand in the request. The numbers and the text are
  // encoded: “+” becomes “%2B”, a space “+” and “&” “%26”.
  expect(await sent('GRN')).toEqual([
    ['https://sms.example/send', '%2B9111;222;', 'Fees+%26+fines', ''].join(keptSecret),
    '110701600003',
  ])
  // That school has no provider.
  expect(await sent('MINI')).toBe(false)
})

it('tells nobody the pieces of a gateway, and keeps those that are left empty', async () => {
  const principal = await as('principal')
  const before = store.need(SmsGateways, 'GRN-SMS')
  const gateway = { schoolId: 'GRN', code: 'SMS', smsType: '2', smsURL: 'https://sms.example/' } as const
  // The mask sent back as `part2` stands for the value already stored and must not overwrite it,
  // while `part3` is really new. The empty `part1` is not stored as a text.
  const told = await principal.call('setSMSConfig', { ...gateway, part1: '', part2: keptSecret, part3: '&new' })
  expect(store.need(SmsGateways, 'GRN-SMS')).toMatchObject({ part2: before.part2, part3: '&new' })
  expect(store.need(SmsGateways, 'GRN-SMS').part1).toBeUndefined()
  // Even the part that was entered just now comes back masked.
  expect(told).toMatchObject({
    sms: { smsType: '2', part2: keptSecret, part3: keptSecret },
    voiceSMS: { found: false },
  })
  // Neither way into the templates may reach a gateway: the subscription carries none, and the
  // call that deletes templates refuses a gateway's id.
  principal.subscribe('getsmstemplate')
  expect(principal.holds(SmsGateways)).toEqual([])
  await expect(principal.call('setSMSTemplateDel', 'GRN-SMS')).rejects.toThrow()
})

it('sends nothing by an emptied gateway, and takes none by half', async () => {
  const { call } = await as('principal')
  const gateway = { schoolId: 'GRN', code: 'SMS' } as const
  // A type without an address is refused as a whole, so the next line can still send by the old
  // gateway.
  await expect(call('setSMSConfig', { ...gateway, smsType: '1' })).rejects.toThrow('both')
  expect(await sent('GRN')).toHaveLength(2)
  // Leaving out both the type and the address is allowed and empties the gateway.
  expect((await call('setSMSConfig', gateway)).sms.found).toBe(false)
  expect(await sent('GRN')).toBe(false)
  const text = { school: 'GRN', msgType: 'SMS' }
  expect(() => assertSends(store, text as Message)).toThrow('sends no text messages')
})

it('posts to the chat channel only with its key', async () => {
  const { call, update } = await as('principal')
  // The same post is made twice, so that the removed key is the only difference between success
  // and refusal.
  const post = () => call('sendToTelegramApi', 'GRN', 'School begins at nine.', '@greenvalley')
  expect(await call('getListOfApi', 'GRN')).toHaveProperty(['@greenvalley'])
  await post()
  await update(Schools, 'GRN', { unset: ['telegramkey'] })
  expect(await call('getListOfApi', 'GRN')).toEqual({})
  await expect(post()).rejects.toThrow('no such channel')
})

it('has one template id for each kind of message', async () => {
  // The expected array has one element and must match in length, so a second record for “absence”
  // would fail the test.
  await (await as('principal')).call('setSMSTemplate', { schoolId: 'GRN', templateCode: 'absence', templateId: '7' })
  expect(store.find(SmsTemplates, { templateCode: 'absence' })).toMatchObject([{ templateId: '7' }])
})

it('leaves the school’s record to the administrators', async () => {
  // The librarian is raised to senior management, which is enough for the dashboard but not for
  // changing the school's record or archiving a newsletter.
  const role = store.first(RoleRecords, { userId: 'user-librarian' })!
  await store.change(() => assignRoles(store, { ...role, seniorMgmt: true }))
  const manager = await as('librarian')
  await manager.call('dashList', 'GRN', null)
  await expect(manager.update('School', 'GRN', { set: { pcloudkey: 'mine' } })).rejects.toThrow(/not authori/i)
  await expect(manager.call('newsArch', 'Mine')).rejects.toThrow(/not authori/i)
})

it('archives the newsletter as it is', async () => {
  // The blanks around the title are there to be trimmed: the record is looked up as “Winter”.
  await (await as('principal')).call('newsArch', ' Winter ')
  expect(store.first(Newsletters, { desc: 'Winter' })!.content).toBe(store.need(Schools, 'GRN').announce)
})

it('counts a new message for today and for this month', async () => {
  const principal = await as('principal')
  // The row of a kind begins with its name, followed by fifteen counts.
  const mails = async () => (await principal.call('dashList', 'GRN', null)).data1.find(([kind]) => kind === 'Mail')!
  const before = await mails()
  await store.change(() =>
    store.put(PublishedMessages, { school: 'GRN', appr: 'GRN', msgType: 'Mail', creationDateChg: new Date() }),
  )
  // Subtracting the name from itself gives NaN, which the leading comma drops. The differences
  // that remain show that one message raises the first, eighth and last count by one and leaves
  // the other twelve alone.
  const [, ...more] = (await mails()).map((count, place) => Number(count) - Number(before[place]))
  expect(more).toEqual([1, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 1])
})

it('has jobs that act, for the operator only', async () => {
  const operator = await as('operator')
  const teacher = () => store.first(RoleRecords, { userId: 'user-teacher' })!
  // A day has 86,400,000 milliseconds, so −1 makes a code that ran out yesterday and 1 one that
  // lasts until tomorrow.
  const code = (days: number) => ({ set: { 'services.access': [{ until: new Date(Date.now() + days * 86_400_000) }] } })
  await store.change(() => {
    store.update(Accounts, 'user-newcomer', code(-1))
    store.update(Accounts, 'user-parent', code(1))
    // The teacher's details are emptied so that their return at the end can only come from a job.
    store.update(RoleRecords, teacher()._id, { set: { alist: {} } })
  })
  // The principal is refused before the operator runs each job, so the effects checked below are
  // the operator's.
  for (const job of ['createNotificationList', 'cleanAccessCode', 'pushMsg', 'pushForApproval', 'migOnce'] as const) {
    await expect((await as('principal')).call(job)).rejects.toThrow()
    await operator.call(job)
  }
  expect(new Set(store.find(SmsReceivers).map(each => each.schoolId))).toContain('MINI')
  // The expired code is gone and the valid one is kept.
  expect(['newcomer', 'parent'].map(name => !!servicesOf(store.get(Accounts, `user-${name}`)).access)).toEqual([
    false,
    true,
  ])
  expect(readdirSync(join(data, 'outbox')).join()).toContain('push-user-parent')
  expect(store.find(Notices, { userId: 'user-principal' }).map(each => each.data.post?.msg)).toContainEqual(
    expect.stringMatching(/^To approve: \d/),
  )
  expect(teacher().alist?.addInfo?.empName).toBe('Asha Sundaram')
})

it('gives the only administrator of a new school the work of every office', async () => {
  const founding = {
    schoolID: 'NEW',
    schoolName: 'New',
    adminName: 'Ila Roy',
    adminEmail: ['ila@new.example'],
    year: '2027',
  }
  await (await as('operator')).call('insScl', founding)
  // Each of them has a tile in the menu that asks for it alone.
  const offices = 'gpsadmin finance inventory leaveappr attendancestd attendanceemp admissions tailor'.split(' ')
  // Further roles are allowed; only a missing one fails.
  expect(rolesOf(store.first(RoleRecords, { schoolId: 'NEW' })!)).toEqual(expect.arrayContaining(offices))
})

it('says at the turn of the year what nobody has renewed', async () => {
  const principal = await as('principal')
  const { currYear } = store.need(Schools, 'GRN')
  const next = `${Number(currYear) + 1}`
  const classes = store.find(Classes, { schoolID: 'GRN', status: true, year: currYear })
  const [fiveA, route] = ['5-A', 'Route1'].map(name => classes.find(each => className(each) === name)!)
  // Each class but the route is copied into the next year without students, so Route1 alone is
  // reported as not added.
  await store.change(() => {
    for (const each of classes)
      if (each !== route)
        store.withoutRules.put(Classes, {
          ...each,
          _id: each._id.replace(currYear!, next),
          year: next,
          studentList: [],
        })
    // Only the new 5-A loses its template, which puts it alone under that heading.
    store.withoutRules.update(Classes, fiveA!._id.replace(currYear!, next), { unset: ['feeTemplate'] })
  })
  const toClass = classes.find(each => className(each) === '6-A')!._id.replace(currYear!, next)
  await principal.call('stdPromoGroup', { schoolID: 'GRN', idSelected: fiveA!._id, toClass, allStd: true })
  // After the promotion.
  const [late] = presentIn(classes.find(each => className(each) === '5-B'))
  // A student of 5-B joins the old 5-A after that class was promoted. This is the one counted as
  // “5-A (1)”.
  await principal.call(
    'stdMoveGroup',
    {
      schoolID: 'GRN',
      idSelected: classes.find(each => className(each) === '5-B')!._id,
      toClass: fiveA!._id,
      studentName: [late!.studentID!],
    },
    'change',
  )
  const left = await principal.call('leftBehind', 'GRN', next)
  // The last line counts all classes of the running year, Route1 included, because renewing them
  // did not close them.
  expect(left).toEqual([
    `Bus routes that nobody has added for ${next}: Route1.`,
    expect.stringMatching(`^Students who are in no class of ${next}: .*, 5-A \\(1\\), `),
    expect.stringMatching(`^Students who are on no bus route of ${next}: Route1 \\(`),
    `Classes of ${next} without a fee template: 5-A.`,
    `Fee templates without dates for ${next}: BUS, JUNIOR, ROBOTICS, SENIOR.`,
    'Types of leave of an earlier year: CL, EL, ML, SL, STUDY.',
    expect.stringMatching(`^Former classes, groups and bus routes that stay open .*: ${classes.length}\\.$`),
  ])
  // Setting the year by hand must send the principal the same list that the call gave, behind the
  // opening sentence.
  await principal.update(Schools, 'GRN', { set: { currYear: next } })
  const told = sentTo('user-principal').map(letter => letter.body)
  expect(told).toContain([`The school year ${next} has begun.`, ...left].join(' '))
  await principal.update(Schools, 'GRN', { set: { currYear } })
})

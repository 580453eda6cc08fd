/*
 * Plays a busy morning: many families, connected at once, take three steps together while a
 * teacher in another process keeps asking. The families and the message are first written straight
 * into the store, with the server stopped. Each step builds on what the one before brought to the
 * clients, and is timed until its slowest family is done.
 */
import { assignRoles } from '../../server/accounts/roleLists.ts'
import { Store } from '../../server/core/records/store.ts'
import { hashToken } from '../../server/core/signIn/passwords.ts'
import { connectTo } from '../client.ts'
import type { School } from '../server.ts'
import { done, timed, waitingTeacher } from './measure.ts'

const message = 'snow-day'

/** Parents who are signed in already, and a message to all that waits for approval. Answers their tokens. */
async function arrange(school: School, families: number) {
  // The store is opened here directly, so the server is stopped first and started again only once
  // the store is closed.
  await school.kill()
  const store = new Store(school.data)
  const tokens = await store.change(() => {
    const model = store.first('Messages', { msgSchool: 'GRN', stdTeachMsg: 'Students', parent: null })!
    store.put('MessagesTemp', { ...model, _id: message, msgSubject: 'No school today', readl: undefined })
    return store.find('Student', { schoolID: 'GRN', status: true }, { limit: families }).map(({ studentID }) => {
      const username = `family of ${studentID}`
      // Only the hash is stored. The username itself serves as the token, which is why it is what
      // goes back to the caller.
      const services = { signIns: [{ hash: hashToken(username), since: new Date() }] }
      const { _id: userId } = store.put('Users', { username, createdAt: new Date(), services })
      assignRoles(store, { userId, schoolId: 'GRN', oDate: new Date(), parent: true, parentOf: [studentID] })
      return username
    })
  })
  await store.close()
  await school.start()
  return tokens
}

/** A thousand families open the feed, get one message and read it: how long each step takes, and a teacher waits meanwhile. */
export async function morning(school: School, families = 1000) {
  const tokens = await arrange(school, families)
  const crowd: Awaited<ReturnType<typeof connectTo>>[] = []
  // Connected one by one and before any clock runs, so signing in is no part of the figures.
  for (const token of tokens) crowd.push(await connectTo(school, { token }))
  const principal = await connectTo(school, 'principal')
  const longestWait = await waitingTeacher(school.address)

  // The families begin before the extra task does, so in the second step they are already waiting
  // when the message is sent.
  const step = (each: (family: (typeof crowd)[number]) => Promise<unknown>, first?: () => Promise<unknown>) =>
    timed(() => Promise.all([...crowd.map(each), first?.()]))
  // Documents are kept under “collection id”. The space in the prefix keeps out collections whose
  // names merely begin alike.
  const held = ({ documents }: (typeof crowd)[number], collection: string) =>
    [...documents].flatMap(([key, { _id }]) => (key.startsWith(`${collection} `) ? [_id as string] : []))

  const opening = await step(async family => {
    await Promise.all([family.subscribe('messages', { limit: 30 }), family.subscribe('messagesApproveNew')])
    // Has to follow the subscriptions above, since the ids of the messages come from what they
    // delivered.
    await family.subscribe('getCommentsList', [message, ...held(family, 'msgs').slice(0, 20)])
  })
  const getting = await step(
    async ({ socket, documents }) => {
      // Other documents may come first, so each arrival leads to another look. A message that is
      // here already ends the loop at once.
      while (!documents.has(`msgs ${message}`)) await new Promise(told => socket.once('docs', told))
    },
    () => done(principal.call('addMessages', message, new Date())),
  )
  const reading = await step(family => {
    const notice = held(family, 'notifications').find(id => id.endsWith(message))
    return Promise.all([
      done(family.call('updWhoRead', { id: '', mid: message })),
      done(family.write('notifications', { update: notice, change: { set: { read: true } } })),
    ])
  })

  const wait = await longestWait()
  for (const client of [...crowd, principal]) client.close()
  return { opening, getting, reading, longestWait: wait }
}

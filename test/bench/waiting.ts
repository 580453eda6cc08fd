import { setTimeout } from 'node:timers/promises'
import { connectTo } from '../client.ts'
import { timed } from './measure.ts'

/** A teacher who asks something small again and again, and at the end tells the longest wait. */

const teacher = await connectTo({ address: process.argv[2]! }, 'teacher')
let longest = 0
process.once('message', () => process.send!(longest, () => process.exit()))
process.send!('ready')
for (;;) {
  longest = Math.max(longest, await timed(() => teacher.call('userschool')))
  await setTimeout(20)
}

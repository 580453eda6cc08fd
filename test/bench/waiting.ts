import { setTimeout } from 'node:timers/promises'
import { connectTo } from '../client.ts'

/** A teacher who asks something small again and again, and at the end tells the longest wait. */

const teacher = await connectTo({ address: process.argv[2]! }, 'teacher')
let longest = 0
process.once('message', () => process.send!(longest, () => process.exit()))
process.send!('ready')
for (;;) {
  const start = performance.now()
  await teacher.call('userschool')
  longest = Math.max(longest, performance.now() - start)
  await setTimeout(20)
}

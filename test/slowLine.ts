import { once } from 'node:events'
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'

/** Another port of a server, which carries so many bytes in a second, each way. Answers that port. */
export async function slowLine(port: number, speed: number) {
  const share = Math.ceil(speed / 20)
  async function carry(from: Socket, to: Socket) {
    for await (const chunk of from)
      for (let at = 0; at < chunk.length; at += share) {
        const part = chunk.subarray(at, at + share)
        await new Promise(resolve => setTimeout(resolve, (1000 * part.length) / speed))
        to.write(part)
      }
    to.end()
  }
  const line = createServer(near => {
    const far = connect(port, '127.0.0.1')
    for (const [from, to] of [
      [near, far],
      [far, near],
    ] as const)
      carry(from, to).catch(() => to.destroy())
  }).listen(0, '127.0.0.1')
  await once(line, 'listening')
  line.unref()
  return (line.address() as AddressInfo).port
}

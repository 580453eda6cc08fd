import parser from 'socket.io-msgpack-parser'

/**
 * MessagePack, with a look at a packet before it is unpacked. Its size in bytes says too little: five bytes make room for a
 * list of thirty million, and one byte makes a record.
 */

/** In all lists and records of a packet together. A sheet of 20,000 rows and 50 columns has as many. */
const mostEntries = 1_100_000

class Decoder extends parser.Decoder {
  override add(packet: unknown) {
    if (!Buffer.isBuffer(packet) || entriesIn(packet) > mostEntries) throw new Error('This is no packet to unpack.')
    super.add(packet)
  }
}

/** In bytes. A heartbeat waits for one part of a large packet at most. */
const partSize = 32_768

class Encoder extends parser.Encoder {
  // @ts-expect-error The library answers a list, whatever its types say.
  override encode(packet: { nsp?: string }): Buffer[] {
    const encoded = (packet: object) => (super.encode(packet) as unknown as [Buffer])[0]
    const whole = encoded(packet)
    if (whole.length <= partSize) return [whole]
    return Array.from({ length: Math.ceil(whole.length / partSize) }, (_, at) => {
      const part = whole.subarray(at * partSize, (at + 1) * partSize)
      const missing = whole.length - at * partSize - part.length
      return encoded({ type: parser.PacketType.EVENT, nsp: packet.nsp, data: ['part', missing, part] })
    })
  }
}

export const boundedParser = { ...parser, Encoder, Decoder }

/** By the first byte of a value: how many bytes tell its length, and how many more it has. */
// biome-ignore format: by type
const layouts: Record<number, [told: number, more: number]> = {
  196: [1, 0], 197: [2, 0], 198: [4, 0], // bytes
  217: [1, 0], 218: [2, 0], 219: [4, 0], // texts
  199: [1, 1], 200: [2, 1], 201: [4, 1], // extensions
  212: [0, 2], 213: [0, 3], 214: [0, 5], 215: [0, 9], 216: [0, 17], // those of fixed length: dates
  202: [0, 4], 203: [0, 8], // fractions
  204: [0, 1], 205: [0, 2], 206: [0, 4], 207: [0, 8], // whole numbers
  208: [0, 1], 209: [0, 2], 210: [0, 4], 211: [0, 8], // with a sign
  220: [2, 0], 221: [4, 0], 222: [2, 0], 223: [4, 0], // lists and records, whose length counts entries
}

/** How many entries the lists and records of a packet say that they have. */
export function entriesIn(packet: Buffer) {
  let entries = 0
  for (let at = 0; at < packet.length; ) {
    const first = packet[at++]!
    const layout = layouts[first]
    if (layout) {
      const [told, more] = layout
      const length = told && packet.readUIntBE(at, told)
      at += told + more
      if (first >= 0xdc) entries += length
      else at += length
    } else if (first >= 0x80 && first < 0xa0) entries += first & 0x0f
    else if (first >= 0xa0 && first < 0xc0) at += first & 0x1f
  }
  return entries
}

import parser from 'socket.io-msgpack-parser'

type Packet = { data?: unknown }

/** MessagePack. A large packet comes in parts, each with how many bytes follow it, and joined it is one like any other. */
class Decoder extends parser.Decoder {
  #parts: (ArrayBuffer | Uint8Array)[] = []

  override emit(event: string, packet: Packet) {
    const [name, missing, part] = Array.isArray(packet.data) ? packet.data : []
    if (name !== 'part') return super.emit(event, packet)
    this.#parts.push(part)
    if (!missing) this.add(joined(this.#parts.splice(0)))
    return this
  }

  /** The connection has ended, and the rest will never come. */
  override destroy() {
    this.#parts = []
  }
}

function joined(parts: (ArrayBuffer | Uint8Array)[]) {
  const whole = new Uint8Array(parts.reduce((sum, { byteLength }) => sum + byteLength, 0))
  let at = 0
  for (const part of parts) {
    whole.set(new Uint8Array(part), at)
    at += part.byteLength
  }
  // Under Node, which the tests run on, nothing else can be unpacked.
  return globalThis.Buffer?.from(whole.buffer) ?? whole
}

export const packets = { ...parser, Decoder }

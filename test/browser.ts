import { vi } from 'vitest'

/** As much of a browser as the application's code needs to load and to go from one address to another. */

const location = new URL('https://school.example/')
const history = {
  state: null as unknown,
  pushState(state: unknown, _: string, to: URL | string = location) {
    this.state = state
    location.href = String(to)
  },
  replaceState(...args: [unknown, string, URL?]) {
    this.pushState(...args)
  },
}
const localStorage = { getItem: () => null, setItem() {}, removeItem() {} }

for (const [name, value] of Object.entries({ location, history, localStorage, addEventListener() {} }))
  vi.stubGlobal(name, value)
vi.mock('../client/core/deviceStore.ts', () => ({ groundLData: { clear() {} } }))

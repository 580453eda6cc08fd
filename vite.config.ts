import { execSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import preact from '@preact/preset-vite'
import tailwind from '@tailwindcss/vite'
import { defineConfig, type Plugin, type Rolldown } from 'vite'
import type { Config } from './client/core/service/config.ts'

/** The settings that go into this build, as they are. */
const used: Record<string, string> = {}
const env = (name: string) => {
  const variable = `ORBILANE_${name}`
  used[variable] = process.env[variable] ?? ''
  return used[variable]
}

function commit() {
  try {
    return execSync('git rev-parse HEAD', { stdio: ['ignore', 'pipe', 'ignore'] })
      .toString()
      .trim()
  } catch {
    return ''
  }
}

/** Writes the settings of this build into the page. */
const runtimeConfig: Plugin = {
  name: 'runtime-config',
  transformIndexHtml: html => {
    const config: Config = {
      release: '1',
      commit: commit(),
      rootAddress: env('ROOT_ADDRESS'),
      liveAddress: env('LIVE_ADDRESS') || env('ROOT_ADDRESS'),
      applicationId: env('APPLICATION_ID') || 'orbilaneapplication',
      environment: 'production',
      imageCdnDomain: env('IMAGE_CDN_DOMAIN'),
      documentViewerAddress: env('DOCUMENT_VIEWER'),
      videoMeetingDomain: env('VIDEO_MEETING_DOMAIN'),
      pushSenderId: env('PUSH_SENDER_ID'),
      mapTiles: env('MAP_TILES') || 'https://tile.openstreetmap.org/{z}/{x}/{y}.png',
      mapTilesBy:
        env('MAP_TILES_BY') ||
        '© <a href="https://www.openstreetmap.org/copyright" target="_blank">OpenStreetMap</a> contributors',
      defaultMapCentre: env('MAP_CENTRE') || '18.5204,73.8567',
      supportMailAddress: env('SUPPORT_MAIL') || 'support@orbilane.example',
      helpSiteAddress: env('HELP_SITE'),
      productInfoAddress: env('PRODUCT_SITE'),
      classIdMailDomain: env('ID_MAIL_DOMAIN') || 'ids.orbilane.example',
      checkoutScript: env('CHECKOUT_SCRIPT'),
      measurePictures: env('MEASURE_PICTURES'),
      testAccountUserName: env('TEST_ACCOUNT'),
    }
    return html.replace('%ORBILANE_CONFIG%', encodeURIComponent(JSON.stringify(config)).replaceAll("'", '%27'))
  },
}

/** Written when all the rest is there: by this, `npm start` knows a whole build, and for which settings it was made. */
const stamp: Plugin = {
  name: 'stamp',
  apply: 'build',
  writeBundle: ({ dir }) => writeFileSync(join(dir!, 'settings.json'), JSON.stringify(used)),
}

/** While developing, the page finds the source files beside its own folder. */
const sources: Plugin = {
  name: 'sources',
  apply: 'serve',
  transformIndexHtml: {
    order: 'pre',
    handler: html => html.replaceAll('src="../', `src="/@fs${import.meta.dirname}/`),
  },
}

/** Parts that libraries always bring along, with what is left of each. Everybody would wait for them before signing in. */
const unused: Record<string, string> = {
  // The connection is a WebSocket and never anything else.
  'engine.io-client/build/esm/transports/index.js':
    "import { WS } from './websocket.js'; export const transports = { websocket: WS }",
  'engine.io-client/build/esm/transports/polling-xhr.js': 'export const XHR = undefined',
  // Packets have a parser of ours: client/core/service/packets.ts.
  'socket.io-parser/build/esm/index.js':
    'export const protocol = 5, PacketType = { CONNECT: 0, DISCONNECT: 1, EVENT: 2, ACK: 3, CONNECT_ERROR: 4, BINARY_EVENT: 5, BINARY_ACK: 6 }',
  // Queries only test records; contract/query.ts does the sorting and the paging.
  'mingo/esm/cursor.js': 'export const Cursor = undefined',
}

const lean: Plugin = {
  name: 'lean',
  apply: 'build',
  load: id => unused[id.split('/node_modules/').at(-1)!],
}

/**
 * Left alone, the bundler makes a file of every icon and part that two screens share, and a screen waits for forty. Each
 * group takes along what it imports, unless one above it has that. The rest is a file for each screen and heavy library.
 */
const groups: Rolldown.CodeSplittingGroup[] = [
  // Without what starts a page: the journeys have two.
  { name: 'start', tags: ['$initial'], test: id => !/main\.tsx|\.html/.test(id) },
  // What comes at once for whoever is signed in.
  { name: 'home', test: /\b(schlHome|Overlaycls|BottomMenu|dailyCheckIn|browserNotices|onDevice)\.ts/ },
  // The addresses come with it, and name the roles that open them.
  { name: 'routes', test: /\b(routes|roles)\.ts/ },
  { name: 'icons', test: /lucide-preact/, minShareCount: 2 },
  { name: 'kit', test: /client.(kit|core)|contract/, minShareCount: 12 },
]

const service = `http://127.0.0.1:${process.env.ORBILANE_PORT || 3000}`

export default defineConfig(({ mode }) => ({
  root: 'app',
  plugins: [preact(), tailwind(), runtimeConfig, stamp, sources, lean],
  build: {
    outDir: mode === 'test' ? '../dist-test' : '../dist',
    rolldownOptions: {
      // The journeys try the parts of the kit on a page of their own besides.
      input: (mode === 'test' ? ['index', 'workshop'] : ['index']).map(
        page => `${import.meta.dirname}/app/${page}.html`,
      ),
      output: { codeSplitting: { groups } },
    },
    emptyOutDir: true,
    target: 'es2022',
    modulePreload: { polyfill: false },
  },
  server: {
    port: 5173,
    fs: { allow: ['..'] },
    proxy: Object.fromEntries(
      ['/live', '/texts', '/files', '/download-data', '/tag-provider', '/trialGateway', '/ccavRe', '/billRe'].map(
        path => [path, { target: service, ws: true }],
      ),
    ),
  },
  test: {
    root: '.',
    include: ['{client,contract,scripts,server}/**/*.test.{ts,tsx}'],
    environment: 'node',
    execArgv: ['--import', `${import.meta.dirname}/scripts/day.js`],
    // However busy the machine is.
    testTimeout: 600_000,
    hookTimeout: 600_000,
    expect: { poll: { timeout: 60_000 } },
  },
}))

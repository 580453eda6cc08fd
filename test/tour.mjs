#!/usr/bin/env node
// biome-ignore-all lint/performance/useDomNodeTextContent: what counts is the text that people see
const usage = `Opens the addresses of the client as fitting people of a fresh sample school, on a phone and at a desk, presses
their tabs and says what is wrong. It looks at the last build (npx vite build).

  npm run tour -- [options] [feature | /address ...]     everything, unless features or addresses are named

  --shots FOLDER   keep a picture of each screen and tab
  --as PERSON      go as this sign-in, or as "visitor", and as nobody else
  --width PIXELS   this width alone, instead of 360 and 1280
  --all            list the addresses without findings too

Ends with 1 when something was found or is still to come. Where an address wants a record's id, a link that the tour
has seen gives it; else name the whole address. AXE may name the file of axe-core where the project lacks it,
ORBILANE_CHROMIUM the browser.`

import { existsSync, mkdirSync, readdirSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { parseArgs } from 'node:util'

/**
 * The two kinds of option for parseArgs. An option it doesn't know makes it throw here, before any
 * server or browser has started.
 */
const [text, flag] = [{ type: 'string' }, { type: 'boolean' }]
const { values: options, positionals: wanted } = parseArgs({
  options: { shots: text, as: text, width: text, all: flag, help: flag },
  allowPositionals: true,
})
// Without a build there is nothing to look at, which ends with 2 like other failures to run;
// asking for help ends with 0.
if (options.help || !existsSync('dist/index.html')) {
  console.log(usage)
  process.exit(options.help ? 0 : 2)
}

/**
 * Packages are looked up from the folder where the command is run, not from where this script
 * lies. The relative paths further down count on the project's root too.
 */
const require = createRequire(resolve('package.json'))
const { chromium } = require('playwright-core')
const { Decoder } = require('socket.io-msgpack-parser')
const own = file => import(pathToFileURL(resolve(file)))
// Loading tsx registers its loader, so this has to finish before the TypeScript files below are
// imported.
await own(require.resolve('tsx'))
const [{ School }, { connectTo }, { may }, { linkTo }, { neededBy }, { chromium: findChromium }] = await Promise.all(
  [
    'test/server.ts',
    'test/client.ts',
    'contract/access.ts',
    'client/core/navigation/addresses.ts',
    'client/core/navigation/route.ts',
    'scripts/prepare.js',
  ].map(own),
)
const axeFile = process.env.AXE ?? 'node_modules/axe-core/axe.min.js'
/**
 * False where the file is missing. The tour then goes on without these checks, and the last line
 * of the report says so.
 */
const axe = existsSync(axeFile) && readFileSync(axeFile, 'utf8')
/**
 * Collects the names of texts, so that a screen which shows a name in place of its text can be
 * caught. Names without an underscore or an inner capital are left out, since they could be
 * ordinary words: saveDraft is kept, save is not.
 */
const textKeys = readdirSync('contract/texts')
  .flatMap(file => [...readFileSync(join('contract/texts', file), 'utf8').matchAll(/^ {2}["']?(\w+)["']?:/gm)])
  .map(([, key]) => key)
  .filter(key => /_|[a-z][A-Z]/.test(key))
const widths = options.width ? [Number(options.width)] : [360, 1280]
const pause = time => new Promise(done => setTimeout(done, time))

// Who goes where

/** Whom an address for certain roles is opened as: the first of these who may. */
const byRole = 'teacher nurse doctor librarian counsellor finance admissions principal driver parent student operator'
/**
 * What is known of each person, by sign-in. The visitor is set here because nobody signs in for
 * him; meet adds the others.
 */
const people = new Map([['visitor', { subject: { school: 'GRN' } }]])

/** A person's roles, and a class and a student that this person's pages can be about. */
async function meet(name, sample) {
  const line = await connectTo(school, name)
  await line.subscribe('schools')
  // The documents are keyed by collection and id with a space between, so the first key with the
  // right beginning gives the record.
  const record = collection => [...line.documents].find(([key]) => key.startsWith(`${collection} `))?.[1]
  const [user, role] = [record('users'), record('usrrole')]
  line.close()
  if (!user) throw new Error(`Nobody signs in as ${name}.`)
  const { classlist = [], classtlist = [] } = role?.alist?.addInfo ?? {}
  // Prefers the sample's class, so that different people's pages speak of the same one, and else
  // takes the first of type Main.
  const main = list => list.find(each => each.id === sample?.class) ?? list.find(each => each.type === 'Main')
  const family = main(classlist)
  // A main class in classlist makes somebody family and brings a student along; classtlist gives a
  // class alone. What a person lacks comes from the sample.
  const subject = {
    class: (family ?? main(classtlist))?.id ?? sample?.class,
    student: family?.studentId ?? sample?.student,
  }
  people.set(name, { roles: user.roles?.map(each => each.role) ?? [], classlist, subject, isFamily: !!family })
}

/**
 * The order matters: the teacher's class is sought first among the parent's, and what the parent
 * has then becomes the sample for everybody. The bus stays undefined if the parent's list has
 * none. Teacher and parent are met once more in the loop, now with that sample.
 */
async function meetAll() {
  await meet('teacher')
  await meet('parent', people.get('teacher').subject)
  const { classlist, subject } = people.get('parent')
  const sample = { ...subject, bus: classlist.find(each => each.type === 'BusRoute')?.id }
  const names = [...byRole.split(' '), 'newcomer', options.as].filter(name => name && name !== 'visitor')
  for (const name of new Set(names)) await meet(name, sample)
  return sample
}

/** The next one tries where one is sent elsewhere or finds nothing. */
function candidates({ who = 'signedIn', about, path }) {
  if (options.as) return [options.as]
  if (path === '/') return ['parent']
  if (who === 'anyone') return ['visitor', 'parent']
  if (who !== 'signedIn') {
    // Takes the first in the order of byRole who may, then the principal if he may as well; where
    // both are the same person, the Set leaves one.
    const first = byRole.split(' ').find(name => may(people.get(name).roles, who))
    return [...new Set([first, may(people.get('principal').roles, who) ? 'principal' : first])]
  }
  // Pages about a class are tried as the teacher first, others as a parent, since those are
  // likelier to find something there.
  const ofClass = about?.[0] === 'class' || /^\/(cls|class)/.test(path)
  return [...(ofClass ? ['teacher', 'parent'] : ['parent', 'teacher']), 'principal', 'newcomer']
}

/**
 * Turns a route into a test for addresses, in which a parameter stands for one part of the path.
 * /a/:id fits /A/7?x=1 but not /a/7/b.
 */
const pattern = path => new RegExp(`^${path.replace(/\/$/, '').replace(/:\w+/g, '[^/?]+')}/?(\\?.*)?$`, 'i')
/** The links that the screens showed, with who saw them: they know which records there are. */
const links = new Map()

/** What an address says of its subject behind the question mark, for a person of whom nobody has said more. */
function whole(address, { path, about = [] }, person) {
  const { subject, isFamily } = people.get(person)
  // Adds what the route needs and the person has, unless the path has a parameter for it or the
  // address already has a query. A family's page about a class gets the student too, as the class
  // alone wouldn't say whose page it is.
  const unsaid = ['school', ...about, ...(about.includes('class') && isFamily ? ['student'] : [])].filter(
    part => subject[part] && !path.includes(`:${part}`) && !address.includes('?'),
  )
  return unsaid.length ? linkTo(address, Object.fromEntries(unsaid.map(part => [part, subject[part]]))) : address
}

/** An address for a route about a record: of the sample, of a link that was seen, or else made up. */
function fill(route, sample) {
  const ids = {
    school: 'GRN',
    class: /gps|Direct/.test(route.path) ? sample.bus : sample.class,
    student: sample.student,
  }
  // The name of the path's first parameter picks the id: /x/:student gets the sample's student.
  // Other names, or a missing bus, go on to the ways below.
  const id = ids[/:(\w+)/.exec(route.path)?.[1]]
  if (id) return { address: linkTo(route.path, id) }
  // Whoever rides in it may see a bus.
  if (route.path.includes('GPSshow'))
    return { address: linkTo(route.path, { class: sample.bus }), ...(!options.as && { people: ['parent'] }) }
  // A link found on an earlier screen is opened as the person who saw it, because others may not
  // be allowed to see that record.
  const [address, person] = [...links].find(([link]) => pattern(route.path).test(link)) ?? []
  if (address) return { address, ...(!options.as && { people: [person] }) }
  // The number 1 stands in for an id that nobody has shown. Visit then forgives a refusal or an
  // empty screen.
  return { address: route.path.replace(/:\w+/g, '1'), madeUp: true }
}

/** The route table as the built client has it. */
async function readRoutes() {
  // The table is imported inside a page, since it belongs to the built client, whose file name
  // carries a changing part.
  const { page } = await arrive('visitor', 1280)
  const files = readdirSync('dist/assets').filter(file => /^routes-.*\.js$/.test(file))
  const routes = await page.evaluate(async files => {
    const tables = await Promise.all(files.map(file => import(`/assets/${file}`)))
    // Where the file holds more than the table, that is within a part of it.
    const parts = tables.flatMap(Object.values)
    // The exports are searched by their shape: a list whose first entry has a show. The longest of
    // them is taken as the table.
    const lists = [...parts, ...parts.map(part => part?.routes)].filter(list => Array.isArray(list) && list[0]?.show)
    return lists
      .sort((a, b) => b.length - a.length)[0]
      .map(({ path, who, about, chosenIn }) => ({ path, who, about, chosenIn: !!chosenIn }))
  }, files)
  await page.context().close()
  // Logging out is left out, as it would end the session that the rest of a window's addresses
  // need.
  return routes.filter(({ path }) => path !== '/logout').map(route => ({ ...route, about: neededBy(route) }))
}

/** What the arguments ask for. A feature's table is known by the addresses and names that its folder quotes. */
function choose(routes) {
  if (!wanted.length) return routes
  const source = feature =>
    ['routes.ts', 'publicPages.ts']
      .map(file => join('client', feature, file))
      .filter(existsSync)
      .map(file => readFileSync(file, 'utf8'))
      .join()
  // An argument with a slash in front is an address, any other a feature. One that fits no route
  // throws, so that a slip of the pen doesn't pass for a tour without findings.
  return wanted.flatMap(one => {
    const table = one.startsWith('/') ? '' : source(one.replace(/^client\/|\/$/g, ''))
    const quoted = (table, path) => table.includes(`'${path}'`)
    const elsewhere = path => readdirSync('client').some(feature => quoted(source(feature), path))
    // A feature may quote a path without its slash. Such a bare word counts only if no feature
    // quotes the full path, since it could mean something else.
    const found = routes.filter(({ path }) =>
      table ? quoted(table, path) || (quoted(table, path.slice(1)) && !elsewhere(path)) : pattern(path).test(one),
    )
    if (!found.length) throw new Error(`${one} is neither a feature nor an address.`)
    // A finished address such as /a/7 is opened just as it was given, by the first route that
    // fits. One with a colon keeps its routes, and an id is sought for them later.
    return table || one.includes(':') ? found : [{ ...found[0], address: one }]
  })
}

// In the browser

/** A window of one person. It hears what goes wrong, and which questions the service has yet to answer. */
async function arrive(person, width) {
  const viewport = { width, height: width < 780 ? 760 : 800 }
  const window = await browser.newContext({ viewport, serviceWorkers: 'block', reducedMotion: 'reduce' })
  window.setDefaultTimeout(15_000)
  if (axe) await window.addInitScript(axe)
  const page = await window.newPage()
  // Heard collects findings until look takes them; open holds scripts, calls and subscriptions
  // that still wait for an end; stirred is the time of the last change. Settle reads the latter
  // two to tell when the page is at rest.
  const seat = { page, person, width, heard: [], open: new Map(), stirred: 0 }
  const hear = (kind, what) => seat.heard.push([kind, what.split('\n')[0].slice(0, 200)])
  // With a name it opens an entry, without one it closes it. It returns the name from before, so
  // that an answer can be reported under its question.
  const track = (key, name) => {
    seat.stirred = Date.now()
    const before = seat.open.get(key)
    if (name) seat.open.set(key, name)
    else seat.open.delete(key)
    return before
  }
  // Errors from other hosts, such as those of an embedded page, are not held against the client.
  const ours = address => !address || address.startsWith(school.address)
  page.on('pageerror', error => hear('error', error.message))
  page.on('console', line => {
    const { url } = line.location()
    if (line.type() === 'error' && ours(url)) hear('error', `${line.text()} ${url.replace(school.address, '')}`)
  })
  page.on('dialog', dialog => dialog.dismiss())
  // Only scripts are waited for. The end of any other request closes nothing but still counts as a
  // stir, which prolongs the wait a little.
  page.on('request', request => request.resourceType() === 'script' && track(request, request.url()))
  for (const end of ['requestfinished', 'requestfailed']) page.on(end, request => track(request))
  page.on('websocket', socket => {
    const read = (event, take) => {
      // One decoder for each direction, because a message may come in several pieces that have to
      // be put together in order.
      const decoder = new Decoder().on('decoded', ({ id, data }) => Array.isArray(data) && take(id, ...data))
      socket.on(event, ({ payload }) => typeof payload !== 'string' && decoder.add(payload))
    }
    // A message with an id is a call that expects an answer. A subscription is kept by its number,
    // with its name as the second value; an event with such an ending but no second value closes
    // the entry.
    read('framesent', (id, event, first, second) => {
      if (id !== undefined) track(`call ${id}`, first)
      else if (event.endsWith('subscribe')) track(`subscription ${first}`, second)
    })
    // An answer carries the id of its call, and its first value is the error if there is one.
    // Other events close the subscription whose number they bring, except for user, which has
    // none.
    read('framereceived', (id, event, number, why) => {
      const name = track(id !== undefined ? `call ${id}` : event !== 'user' && `subscription ${Number(number)}`)
      if (id !== undefined && event) hear('refused', `${name}: ${event.text}`)
      if (event === 'refused') hear('refused', `subscription ${name}: ${why}`)
    })
  })
  await page.goto(`${school.address}/sign-in`)
  await page.locator('input[type=password]').waitFor()
  if (person !== 'visitor') {
    await page.getByLabel('Username or email').fill(person)
    await page.locator('input[type=password]').fill('orbilane')
    await page.keyboard.press('Enter')
    await page.locator('[data-screen=inlogin]').waitFor({ state: 'detached' })
    // The first screen after signing in gets a longer quiet, 400 ms in place of 100, before it
    // counts as complete.
    await settle(seat, 400)
  }
  return seat
}

/** Waits until the service has answered, the code is here and no skeleton shows. */
async function settle(seat, quiet = 100) {
  const start = Date.now()
  // Counting from now makes sure that the quiet time passes at least once, even if the page hasn't
  // begun to ask.
  seat.stirred = start
  while (Date.now() - start < 5000) {
    await pause(25)
    const calm = () => !seat.open.size && Date.now() - seat.stirred > quiet
    // Calm is asked again after the skeletons were counted, because a new question may have gone
    // out during that wait.
    if (calm() && !(await seat.page.locator('main .skeleton:visible').count()) && calm()) return
  }
  // What didn't end within 5 seconds becomes a finding, and is then forgotten so that it doesn't
  // hold up the next address.
  seat.heard.push(['unfinished', `after 5 seconds: ${[...seat.open.values()].join(', ') || 'a skeleton'}`])
  seat.open.clear()
}

/** Runs in the page: goes to an address as the back button does. Like a new tab, that knows nothing but the address. */
function open(address) {
  // Dialogs and toasts of the screen before are closed, or they would be counted against the next
  // one.
  for (const button of document.querySelectorAll('dialog[open] [aria-label=Close], .toast-area button')) button.click()
  history.replaceState({ visit: Math.random(), inside: true }, '', address)
  // Changing the history by script tells nobody, so the event that the back button would cause is
  // sent by hand.
  dispatchEvent(new PopStateEvent('popstate'))
}

/** Runs in the page: what is wrong with the screen that the address is about; with `whole`, with the frame too. */
async function inspect({ textKeys, whole }) {
  // Where several screens lie in the page, the last one is the one that the address is about.
  const region = [...document.querySelectorAll('main [data-screen]')].at(-1)
  const all = (selector, within = region) => [...within.querySelectorAll(selector)].filter(one => one.checkVisibility())
  const found = all('.toast-area [role=alert]', document).map(toast => ['toast', toast.innerText.replace(/\s+/g, ' ')])
  if (!region) return { found: [...found, ['empty', 'no screen at all']], links: [], tabs: [] }
  const screen = region.dataset.screen
  // An unfinished screen is not examined further. It returns no links, which also keeps look from
  // taking a picture.
  if (region.innerText.includes('This page is still to come')) return { screen, found: [['to come', screen]] }
  for (const alert of all('.alert-error')) found.push(['error', alert.innerText.split('\n')[0]])

  const part = all('[role=tabpanel]').at(-1) ?? region
  const nothing = all('.lucide-inbox', part).map(icon => icon.parentElement.innerText.trim())
  const around = [...all('h1, h2, header .badge, label, button, th', part).map(one => one.innerText), ...nothing]
  // Takes headings, labels and buttons out of the text; what remains is content. A part with
  // “Marks” as its heading and “Add” as its button has none left, but counts as empty only if it
  // shows the inbox sign or has no picture, field or link either.
  const rest = around.reduce((left, said) => left.replace(said.trim(), ''), part.innerText).trim()
  if (!rest && (nothing.length || !all('img, canvas, iframe, input, select, textarea, button, a', part).length))
    found.push(['empty', nothing.join(' ') || 'blank'])

  const over = Math.max(region.scrollWidth - region.clientWidth, document.documentElement.scrollWidth - innerWidth)
  // One pixel is allowed for, since browsers round these widths.
  if (over > 1) found.push(['overflow', `${over} pixels too wide`])

  // What stands in fields is not part of a page's text, so it is added; a stray “undefined” often
  // shows up there.
  const shown = [
    document.body.innerText,
    ...all('input:not([type=radio], [type=checkbox]), textarea').map(one => one.value),
  ].join('\n')
  const keys = new Set(textKeys)
  const raw = shown.match(/\b(undefined|null|NaN|Invalid Date)\b|\[object \w+\]/g) ?? []
  for (const word of new Set([...raw, ...shown.split(/\W+/).filter(word => keys.has(word))]))
    found.push(['raw text', word])

  // An open dialog lies outside the region, so the whole document is checked while one shows.
  const scope = whole || document.querySelector('dialog[open]') ? document : region
  const { violations = [] } = (await window.axe?.run(scope, { resultTypes: ['violations'], iframes: false })) ?? {}
  for (const { id, impact, nodes } of violations)
    if (['serious', 'critical'].includes(impact))
      found.push(['axe', `${id} ×${nodes.length}: ${nodes[0].html.replace(/\s+/g, ' ').slice(0, 140)}`])
  const links = all('a[href^="/"]', document).map(link => link.getAttribute('href'))
  return { screen, found, links, tabs: all('[role=tab][aria-selected=false]').map(tab => tab.innerText.trim()) }
}

/** One address, with each of its tabs. */
async function visit(seat, { address: plain, route, madeUp }) {
  const { page, person, width } = seat
  const address = whole(plain, route, person)
  const findings = []
  async function look(tab = '') {
    await settle(seat)
    const seen = await page.evaluate(inspect, { textKeys, whole: address === '/' || person === 'visitor' })
    // Taking the messages out as they are read keeps those of one tab from being told again for
    // the next.
    for (const [kind, what] of [...seat.heard.splice(0), ...seen.found]) {
      // What the first view already said isn't repeated for each tab, but emptiness is, because it
      // concerns the tab itself.
      const said = findings.some(before => before[1] === what) && kind !== 'empty'
      // A record that doesn't exist may well be refused, or show nothing.
      const expected = madeUp && ['empty', 'refused'].includes(kind)
      if (!said && !expected) findings.push([kind, tab ? `tab "${tab}": ${what}` : what])
    }
    for (const link of seen.links ?? []) if (!links.has(link)) links.set(link, person)
    if (options.shots && seen.links && arrived()) {
      // Joins the parts with dots and turns other signs into underscores: /a?student=1 as parent
      // at 360 gives a_student_1.parent.360.png.
      const name = [address.slice(1) || 'home', tab, person, width]
        .filter(Boolean)
        .join('.')
        .replace(/[^\w.-]+/g, '_')
      await page.screenshot({ animations: 'disabled', path: join(options.shots, `${name}.png`) })
    }
    return seen
  }
  const landed = () => page.url().replace(school.address, '')
  // The wanted address goes through URL first, so that both sides have the same encoding when they
  // are compared.
  const arrived = () => landed() === new URL(address, school.address).href.replace(school.address, '')
  // By way of no screen, so that one which two addresses share starts afresh.
  await page.evaluate(open, '/-')
  await page.locator('[data-screen=notFound]').waitFor()
  await page.evaluate(open, address)
  const { screen, tabs = [] } = await look()
  // The person was sent elsewhere, so what the other screen lacks says nothing of this address;
  // errors alone are kept.
  if (!arrived()) return { person, screen, findings: findings.filter(([kind]) => kind === 'error'), sentTo: landed() }
  // An empty screen without tabs suggests the wrong person, and walk tries the next. With tabs,
  // the content may be in one of the others.
  const unfit = findings.some(([kind]) => kind === 'empty') && !tabs.length
  // The click is sent straight to the tab, so that a toast lying over it can't stop the tour.
  for (const tab of tabs) {
    await page
      .locator('main [data-screen]')
      .last()
      .getByRole('tab')
      .filter({ hasText: tab })
      .first()
      .dispatchEvent('click')
    await look(tab)
  }
  return { person, screen, findings, unfit }
}

/** Three windows at a time, each with one person, one width and a share of the addresses. */
async function walk(stops) {
  // One entry for each address and width, with its own copy of the candidates, because each width
  // uses them up separately.
  let due = stops.flatMap(stop => widths.map(width => ({ stop, width, left: [...stop.people] })))
  while (due.length) {
    const shares = new Map()
    for (const each of due) {
      // Addresses with the same next person and width share a window, which saves signing in
      // again.
      const key = `${each.left[0]} ${each.width}`
      shares.set(key, [...(shares.get(key) ?? []), each])
    }
    // Long shares go first, so that no lane is left with a big one at the end.
    const queue = [...shares.values()].sort((a, b) => b.length - a.length)
    due = []
    const lane = async () => {
      for (let share = queue.shift(); share; share = queue.shift()) {
        const [person, width] = [share[0].left[0], share[0].width]
        let seat
        for (const each of share) {
          seat ??= await arrive(person, width)
          // A failed visit closes its window and becomes a finding; the next address of the share
          // opens a new one. Such an address isn't tried with another person.
          const result = await visit(seat, each.stop).catch(async error => {
            await seat.page.context().close()
            seat = undefined
            return { person, findings: [['error', error.message.split('\n')[0]]] }
          })
          const again = result.sentTo || result.unfit
          const { results } = each.stop
          // Keeps the best answer so far. A final one replaces whatever was there; a poor one
          // stays only if it is the first, or if it shows an empty screen where the earlier one
          // was a redirect. Teacher sent away, then principal with nothing to see: the principal's
          // is kept.
          if (!again || !results[width] || (results[width].sentTo && !result.sentTo)) results[width] = result
          each.left.shift()
          if (again && each.left.length) due.push(each)
        }
        await seat?.page.context().close()
      }
    }
    await Promise.all([lane(), lane(), lane()])
  }
}

function report(stops, seconds) {
  const counts = {}
  const toCome = []
  let faulty = 0
  for (const { address, madeUp, results } of stops) {
    const lines = new Map()
    for (const [width, { findings }] of Object.entries(results))
      for (const [kind, what] of findings) {
        // The same finding at both widths becomes one line, headed 360+1280.
        const line = `${kind}: ${what}`
        lines.set(line, new Set([...(lines.get(line) ?? []), width]))
      }
    const kinds = new Set([...lines.keys()].map(line => line.split(':')[0]))
    // Screens still to come are listed apart and don't make an address faulty.
    if (kinds.delete('to come')) toCome.push(address)
    // Counts addresses and not lines: three errors on one address add 1 to error.
    for (const kind of kinds) counts[kind] = (counts[kind] ?? 0) + 1
    if (kinds.size) faulty++
    const seen = Object.values(results)
    const sentTo = seen.find(each => each.sentTo)?.sentTo
    const notes = [...new Set(seen.map(each => each.person)), madeUp && 'id made up', sentTo && `leads to ${sentTo}`]
    if (kinds.size || sentTo || (options.all && !lines.size))
      console.log(`${address}  (${notes.filter(Boolean).join(', ')})`)
    if (kinds.size) for (const [line, at] of lines) console.log(`    ${[...at].join('+').padEnd(8)} ${line}`)
  }
  if (toCome.length) console.log(`\nStill to come: ${toCome.join(' ')}\n`)
  const figures = Object.entries(counts).map(([kind, count]) => `${kind} ${count}`)
  console.log(
    `${stops.length} addresses in ${seconds} s: ${toCome.length} still to come, ${faulty} with findings` +
      `${faulty ? ` (${figures.join(', ')})` : ''}${axe ? '' : '; without axe'}`,
  )
  return faulty + toCome.length
}

const began = Date.now()
const school = new School({ ORBILANE_APP: 'dist', ORBILANE_PASSWORD: 'orbilane' })
let browser
await school.start()
// An interrupted tour still closes the school. The browser is told below to leave SIGINT alone, so
// that its own handling doesn't end the process first.
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => school.close().then(() => process.exit(2)))
try {
  if (options.shots) mkdirSync(options.shots, { recursive: true })
  browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'], handleSIGINT: false })
  const sample = await meetAll()
  const routes = choose(await readRoutes())
  // The last values win: fill may replace the address and the people that the route alone would
  // give.
  const stop = (route, more) => ({
    address: route.address ?? route.path,
    route,
    people: candidates(route),
    results: {},
    ...more,
  })
  const needsId = route => !route.address && (/:|GPSshow/.test(route.path) || route.about?.includes('record'))
  const plain = routes.filter(route => !needsId(route)).map(route => stop(route))
  // Everybody has a home of their own.
  if (!options.as && plain.some(each => each.address === '/'))
    for (const name of people.keys())
      if (!['visitor', 'parent', 'newcomer'].includes(name)) plain.push(stop({ path: '/' }, { people: [name] }))
  // These go first because their screens fill links, from which fill takes ids for the routes
  // about records.
  await walk(plain)
  const withId = routes.filter(needsId).map(route => stop(route, fill(route, sample)))
  await walk(withId)
  // Sets the code without leaving at once, so that the browser and the school are still closed
  // below.
  process.exitCode = report([...plain, ...withId], Math.round((Date.now() - began) / 1000)) ? 1 : 0
} catch (error) {
  console.error(error.message)
  process.exitCode = 2
} finally {
  // There is no browser yet if its launch was what failed.
  await browser?.close()
  await school.close()
}

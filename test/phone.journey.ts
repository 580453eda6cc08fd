/*
 * Runs the web application as if it were inside a phone's native shell, to check its start, the
 * back button, downloads, reminders and pushes. `bridge` is a script that puts `window.Capacitor`
 * and `window.phone` into the page: the plugin calls are noted in `phone.asked`, and the
 * application's listeners land in `phone.listeners`. The tests then play the device by calling a
 * listener or changing an answer. The script runs again at each load, so `phone` starts afresh,
 * whereas planned reminders stay in `localStorage`.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { button, press } from './hands.ts'
import { journey, phone } from './school.ts'

const { school, visit } = journey()

/** Stands in for the phone: answers the plugins, and remembers what they asked and listen for. */
const bridge = `{
  const answers = {
    'App.getInfo': { id: 'com.orbilane.own' },
    'PushNotifications.requestPermissions': { receive: 'granted' },
    'LocalNotifications.requestPermissions': { display: 'granted' },
    'Filesystem.requestPermissions': { publicStorage: 'denied' },
    'Filesystem.readdir': { files: [{ name: 'term_plan.pdf' }] },
  }
  const phone = window.phone = { answers, asked: [], listeners: {} }
  const planned = () => JSON.parse(localStorage.planned || '[]')
  const plan = (these, added = []) => {
    const others = planned().filter(({ id }) => !these.some(each => each.id === id))
    localStorage.planned = JSON.stringify([...others, ...added])
  }
  const nativePromise = async (plugin, method, options) => {
    phone.asked.push(plugin + '.' + method)
    if (method === 'getPending') return { notifications: planned() }
    if (method === 'schedule') plan(options.notifications, options.notifications)
    if (method === 'cancel') plan(options.notifications)
    if (method === 'getUri') return { uri: 'file:///phone/' + options.path }
    return answers[plugin + '.' + method] ?? {}
  }
  const nativeCallback = (plugin, method, { eventName }, callback) => {
    phone.listeners[eventName] = callback
    return Promise.resolve(eventName)
  }
  const methods = { find: isMethod => ({ rtype: isMethod({ name: 'addListener' }) ? 'callback' : 'promise' }) }
  window.androidBridge = {}
  window.Capacitor = {
    isNativePlatform: () => true, nativePromise, nativeCallback, PluginHeaders: { find: () => ({ methods }) },
  }
  let config
  Object.defineProperty(window, 'orbilaneConfig', {
    get: () => config,
    set: text => { config = text.replace('%22pushSenderId%22%3A%22', '$&1234') },
  })
}`

test("a school's own application starts in that school, shows its messages, and ends by the back button", async () => {
  const page = await visit(undefined, phone)
  // An init script takes effect from the next navigation on, so the page that `visit` has opened
  // must be loaded once more by `goto`.
  await page.addInitScript(bridge)
  await page.goto(school.address)
  const asked = () => page.evaluate('phone.asked') as Promise<string[]>
  const goBack = () => page.evaluate('phone.listeners.backButton({ canGoBack: true })')
  const at = (path: string) => page.waitForURL(({ pathname }) => pathname === path)

  await page.getByRole('banner').getByText('Hill Top Academy').waitFor()
  await expect.poll(asked).toContain('PushNotifications.register')
  // Asked once, without polling: the splash screen must be gone by the time the phone is
  // registered for pushes.
  expect(await asked()).toContain('SplashScreen.hide')

  await page.evaluate('phone.listeners.pushNotificationReceived({ title: "Sports Day", body: "is tomorrow" })')
  const message = page.getByText('Sports Day is tomorrow')
  await message.waitFor()
  // The back button first takes away what lies on top, here the message, then goes back a page,
  // and leaves the application only when neither is left.
  await goBack()
  await message.waitFor({ state: 'detached' })

  await page.getByRole('navigation', { name: 'Shortcuts' }).getByRole('link', { name: 'Login' }).click()
  await at('/sign-in')
  await goBack()
  await at('/')
  expect(await asked()).not.toContain('App.exitApp')
  // The listener hears `canGoBack: true` this time too, so the exit can't depend on that flag; the
  // application has to know by itself that it is at its start.
  await goBack()
  await expect.poll(asked).toContain('App.exitApp')
})

test("a file goes into the phone's downloads once that is allowed", async () => {
  const page = await visit(undefined, phone)
  await page.addInitScript(bridge)
  await page.goto(`${school.address}/workshop.html?piece=device`)
  await page.getByRole('button', { name: 'Download' }).click()
  await page.getByText('Download error. Storing permission is not turned on').waitFor()
  // The bridge answers 'denied' at first, and the transfer must not even be tried then.
  expect(await page.evaluate('phone.asked')).not.toContain('FileTransfer.downloadFile')

  // Changes the answer in the loaded page. A reload would run the bridge again and bring 'denied'
  // back.
  await page.evaluate('phone.answers["Filesystem.requestPermissions"].publicStorage = "granted"')
  await page.getByRole('button', { name: 'Download' }).click()
  await page.getByText('Download finished for file:///phone/Download/term_plan-2.pdf').waitFor()
  expect(await page.evaluate('phone.asked')).toContain('FileTransfer.downloadFile')
})

async function signIn(page: Page) {
  // Needs a page where nobody is signed in, as the bar has to offer “Login”, and returns once the
  // dashboard is drawn.
  await page.getByRole('navigation', { name: 'Shortcuts' }).getByRole('link', { name: 'Login' }).click()
  await page.getByLabel('Username or email').fill('parent')
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.locator('[data-screen=dash1]').waitFor()
}

test('a phone reminds whoever is signed in, and of nothing else', async () => {
  const page = await visit(undefined, phone)
  await page.addInitScript(bridge)
  await page.goto(school.address)
  // Counts how often a text stands in the stored plan: splitting at it gives one piece more than
  // there are hits, so two hits make three pieces.
  const planned = (title: string) => page.evaluate(title => (localStorage.planned ?? '').split(title).length - 1, title)
  await signIn(page)
  await expect.poll(() => planned('Reminder for')).toBeGreaterThan(0)

  await page.getByRole('link', { name: 'Click for all Msgs' }).click()
  await button(page, /Remind/)
    .first()
    .click()
  const dialog = page.getByRole('dialog', { name: 'Set Notification' })
  await dialog.getByLabel('Reminder Title').fill('My own')
  // Tomorrow at ten lies ahead at whatever hour the test runs.
  await dialog.getByLabel('Reminder Date').fill(`${addDays(today(), 1)}T10:00`)
  await press(dialog, 'Set Reminder')
  // Counts occurrences in the stored text, not reminders. The number is exact, so planning the
  // same again under new ids would show; the bridge replaces those with equal ids.
  await expect.poll(() => planned('My own')).toBe(3)

  await press(page, 'Menu')
  await press(page.getByRole('dialog'), 'Logout')
  // Notifications are stored with their `id`, so no hit means that the plan is empty, the
  // application's own reminders included.
  await expect.poll(() => planned('"id"')).toBe(0)
  await page.goto(school.address)
  await signIn(page)
  // The sign-out has emptied the phone's plan, so the reminder must have been kept elsewhere and
  // be planned again at the sign-in.
  await expect.poll(() => planned('My own')).toBe(3)
})

test('pushes go to the phone from the sign-in to the sign-out, also if there was no line for that', async () => {
  const operator = await connectTo(school, 'operator')
  const phones = async () => {
    // Has the service send what is due before looking, so a poll asks for a new push at each try.
    // The result is undefined if nothing was sent or the header is absent.
    await operator.call('pushMsg')
    return school.sentTo('user-parent')[0]?.header('Phones')
  }
  const page = await visit(undefined, phone)
  await page.addInitScript(bridge)
  await page.goto(school.address)
  const register = async (value: string) => {
    // The listeners are new after each load, so the id can be handed over only once the page
    // listens again.
    await page.waitForFunction('phone.listeners.registration')
    await page.evaluate(value => (window as any).phone.listeners.registration({ value }), value)
  }
  // The id comes before anybody is signed in, so the application has to keep it until there is a
  // user to whom it belongs.
  await register('first id')
  await signIn(page)
  await expect.poll(phones).toBe('first id')
  await page.reload()
  await register('second id')
  await expect.poll(phones).toBe('second id')

  // Cuts off the browser only; the operator's client has its own connection and can still ask for
  // pushes.
  await page.context().setOffline(true)
  await press(page, 'Menu')
  await press(page.getByRole('dialog'), 'Logout')
  await page.getByRole('link', { name: 'Login' }).first().waitFor()
  // The sign-out has not reached the service yet, which shows that the line was really down.
  expect(await phones()).toBe('second id')
  await page.context().setOffline(false)
  // Nobody touches the page any more: it has to make up for the sign-out by itself once it is
  // online.
  await expect.poll(phones).toBeUndefined()
  operator.close()
})

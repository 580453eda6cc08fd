import { expect, test } from 'vitest'
import { journey, phone } from './school.ts'

const { school, visit } = journey()

/** Stands in for the phone: answers the plugins, and remembers what they asked and listen for. */
const bridge = `{
  const answers = {
    'App.getInfo': { id: 'com.orbilane.own' },
    'PushNotifications.requestPermissions': { receive: 'granted' },
    'LocalNotifications.getPending': { notifications: [] },
    'Filesystem.requestPermissions': { publicStorage: 'denied' },
    'Filesystem.readdir': { files: [{ name: 'term_plan.pdf' }] },
  }
  const phone = window.phone = { answers, asked: [], listeners: {} }
  const nativePromise = async (plugin, method, options) => {
    phone.asked.push(plugin + '.' + method)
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
  await page.addInitScript(bridge)
  await page.goto(school.address)
  const asked = () => page.evaluate('phone.asked') as Promise<string[]>
  const goBack = () => page.evaluate('phone.listeners.backButton({ canGoBack: true })')
  const at = (path: string) => page.waitForURL(({ pathname }) => pathname === path)

  await page.getByRole('banner').getByText('Hill Top Academy').waitFor()
  await expect.poll(asked).toContain('PushNotifications.register')
  expect(await asked()).toContain('SplashScreen.hide')

  await page.evaluate('phone.listeners.pushNotificationReceived({ title: "Sports Day", body: "is tomorrow" })')
  const message = page.getByText('Sports Day is tomorrow')
  await message.waitFor()
  await goBack()
  await message.waitFor({ state: 'detached' })

  await page.getByRole('navigation', { name: 'Shortcuts' }).getByRole('link', { name: 'Login' }).click()
  await at('/sign-in')
  await goBack()
  await at('/')
  expect(await asked()).not.toContain('App.exitApp')
  await goBack()
  await expect.poll(asked).toContain('App.exitApp')
})

test("a file goes into the phone's downloads once that is allowed", async () => {
  const page = await visit(undefined, phone)
  await page.addInitScript(bridge)
  await page.goto(`${school.address}/workshop.html?piece=device`)
  await page.getByRole('button', { name: 'Download' }).click()
  await page.getByText('Download error Storing permission is not turned on').waitFor()
  expect(await page.evaluate('phone.asked')).not.toContain('FileTransfer.downloadFile')

  await page.evaluate('phone.answers["Filesystem.requestPermissions"].publicStorage = "granted"')
  await page.getByRole('button', { name: 'Download' }).click()
  await page.getByText('Download finished for file:///phone/Download/term_plan-2.pdf').waitFor()
  expect(await page.evaluate('phone.asked')).toContain('FileTransfer.downloadFile')
})

test('signing in on a phone leads to the dashboard', async () => {
  const page = await visit(undefined, phone)
  await page.addInitScript(bridge)
  await page.goto(school.address)
  await page.getByRole('navigation', { name: 'Shortcuts' }).getByRole('link', { name: 'Login' }).click()
  await page.getByLabel('Username or email').fill('parent')
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.locator('[data-screen=dash1]').waitFor()
})

/*
 * Runs the school's app in a browser, and its server through bare client connections, to check how
 * files are loaded, kept, shown, changed and removed. The tests share one `school`, whose data
 * folder holds both the stored files and the ones made here to be picked in the page. A file
 * usually travels in two steps: an `upload` call announces name, type and size and returns an
 * address, then a PUT to that address brings the bytes. The outcome is read back from the page, by
 * a plain fetch or from the error of a call.
 */
import { readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { UsrRole } from '../contract/accounts/user.ts'
import { dateOf, today } from '../contract/days.ts'
import { actingLine } from '../contract/messages/audiences.ts'
import { connectTo } from './client.ts'
import { press } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit, workshop } = journey()

const picture = readFileSync(new URL('../app/public/i1.png', import.meta.url))
/**
 * Plain ASCII, so its length in characters, 42, is also its size in bytes; the uploads below
 * announce it as such.
 */
const script = '<script>document.title = "It ran"</script>'
/** A file on the device, with as many empty bytes at its end as its size asks for. */
function file(name: string, content: Buffer | string, size = content.length) {
  // The name is the whole identity of the file here: making it again under the same name
  // overwrites the earlier one.
  const path = join(school.data, name)
  writeFileSync(path, content)
  // Truncating to a larger size extends the file with zero bytes, so a 20 MB film needs no 20 MB
  // buffer. A size below the content's length would cut the content.
  truncateSync(path, size)
  return path
}
const stored = () => readdirSync(join(school.data, 'files')).length

test('a picture goes from the device into the repository, and its link outlives a power cut', async () => {
  const page = await workshop('files', phone)
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.getByRole('button', { name: 'Pictures and files' }).click()
  await page.getByRole('button', { name: 'Image repository' }).click()
  await page.getByRole('button', { name: 'Load Image' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Description of the Resource').fill('The hill behind us')
  await dialog.locator('input[type=file]').setInputFiles(file('hill.png', picture))
  await dialog.getByRole('button', { name: 'Insert' }).click()
  await page.getByText('Loaded to school repository').waitFor()
  // The kill follows straight after the message, so whatever the page reports as loaded must
  // already have survived on disk. The page itself is not reloaded and its dialog stays open.
  await school.kill()
  await school.start()

  await dialog.getByRole('button', { name: 'Close this window' }).click()
  const card = page.getByRole('listitem').filter({ hasText: 'The hill behind us' })
  const copied = async (size: string) => {
    await card.getByText('Copy').click()
    await card.getByRole('button', { name: size }).click()
    const address = await page.evaluate(() => navigator.clipboard.readText())
    // This fetch runs in the test process, not in the page, so the copied address has to work
    // without the browser's session.
    return { address, bytes: Buffer.from(await (await fetch(address)).arrayBuffer()) }
  }
  const original = await copied('Original')
  expect(original.address).toMatch(/^http.*\/hill\.png$/)
  expect(original.bytes.equals(picture)).toBe(true)
  // A PNG starts with 8 bytes of signature and 8 of chunk header, so the width lies at byte 16 and
  // the height at 20, both big-endian.
  const sizeOf = ({ bytes }: { bytes: Buffer }) => [bytes.readUInt32BE(16), bytes.readUInt32BE(20)]
  // The label names a box, not the result: the width reaches 640 while the height ends at 192 of
  // 400. The thumbnail does fill its square.
  expect(sizeOf(await copied('640x400'))).toEqual([640, 192])
  expect(sizeOf(await copied('Thumbnail'))).toEqual([150, 150])
})

test('what does not fit is refused before a byte is sent', async () => {
  const page = await workshop('files')
  const sent: string[] = []
  // The listener has to be in place before the files are chosen, or an early PUT would go
  // unnoticed.
  page.on('request', request => request.method() === 'PUT' && sent.push(request.url()))
  const pictures = page.locator('fieldset').first()
  // Each file breaks a different rule: the first is 10,485,761 bytes, one over the limit, the
  // second has the wrong type, and the third has a picture's name over content that is none.
  await pictures
    .locator('input')
    .setInputFiles([
      file('large.png', picture, 10 * 1024 * 1024 + 1),
      file('letter.pdf', '%PDF-1.4'),
      file('script.png', script),
    ])
  await pictures.getByText('large.png is too large: at most 10 MB can be loaded here.').waitFor()
  await pictures.getByText('letter.pdf can’t be loaded here').waitFor()
  await pictures.getByText('script.png is no picture').waitFor()
  // Checked only after all three refusals are on the page; an empty list before that would prove
  // nothing.
  expect(sent).toEqual([])
})

test('what was cancelled is not kept, and what was lost on the way goes on by itself', async () => {
  const page = await workshop('files')
  const before = stored()
  const line = await page.context().newCDPSession(page)
  // Throughput counts bytes per second, and -1 lifts the limit.
  const speed = (uploadThroughput: number) =>
    line.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 0,
      downloadThroughput: -1,
      uploadThroughput,
    })
  const films = page.locator('fieldset').nth(1)
  const begin = async () => {
    await films.locator('input').setInputFiles(file('film.mp4', '', 20_000_000))
    // At 1,000,000 bytes a second the film takes about 20 seconds, so passing 0.02 means it is
    // under way with plenty left to interrupt. A missing value becomes 0 and the poll goes on.
    await expect.poll(() => films.getByRole('progressbar').getAttribute('value').then(Number)).toBeGreaterThan(0.02)
  }
  await speed(1_000_000)
  await begin()
  await page.getByText('1 to wait for').waitFor()
  await films.getByRole('button', { name: 'Cancel film.mp4' }).click()
  await page.getByText('1 to wait for').waitFor({ state: 'detached' })
  // Polled, because the server may drop the partial file a little after the page has stopped
  // counting it.
  await expect.poll(stored).toBe(before)

  await begin()
  // The server must die while the line is still slow; at full speed the film could arrive before
  // the kill.
  await school.kill()
  await speed(-1)
  await films.getByText('film.mp4 waits for the connection').waitFor()
  await page.getByText('1 to wait for').waitFor()
  await school.start()
  // Nothing is clicked between the restart and this link, so the page has to resume the upload
  // unaided.
  await films.getByRole('link', { name: 'film.mp4' }).waitFor()
  await page.getByText('1 to wait for').waitFor({ state: 'detached' })

  await films.getByRole('button', { name: 'Remove film.mp4' }).press('Enter')
  // Removing the film takes away the focused button, so keyboard users need the focus to land on a
  // control that remains.
  await films.getByRole('button', { name: 'Choose files' }).and(page.locator(':focus')).waitFor()
})

test('a square is cut out of a photo by mouse and by keyboard', async () => {
  const page = await workshop('files')
  await page.getByRole('button', { name: 'Camera' }).click()
  await page.getByRole('button', { name: 'Take photo' }).click()
  const shown = page.getByRole('application')
  const { x, y, width, height } = (await shown.boundingBox())!
  await page.mouse.move(x + width / 4, y + height / 4)
  await page.mouse.down()
  // The drag is deliberately not square: with a height of 400 it goes 200 across but only 100
  // down. The equal sides expected below must come from the app.
  await page.mouse.move(x + width / 4 + height / 2, y + height / 2)
  await page.mouse.up()
  await shown.press('-')
  await page.getByRole('button', { name: 'Save' }).click()
  const said = await page.getByText(/^Photo.jpg: image\/jpeg/).textContent()
  const [, wide, high] = said!.match(/(\d+) × (\d+)/)!
  expect(wide).toBe(high)
  expect(Number(wide)).toBeGreaterThan(200)
})

test('a photo taken with the camera held upright stays upright when it is made smaller', async () => {
  const page = await workshop('files')
  const lying = readFileSync(new URL('../server/sample/files/Sports day.jpg', import.meta.url))
  // What a camera writes after the first two bytes: "turn this by 90 degrees".
  const turn = 'ffe100224578696600004d4d002a00000008000101120003000000010006000000000000'
  const photo = Buffer.concat([lying.subarray(0, 2), Buffer.from(turn, 'hex'), lying.subarray(2)])
  await page.locator('input[accept="image/*"]').first().setInputFiles(file('upright.jpg', photo))
  const shown = page.locator('img[src*=upright]')
  await shown.waitFor()
  const size = await shown.evaluate(async (picture: HTMLImageElement) => {
    // Before decoding is finished the natural sizes may still read 0.
    await picture.decode()
    return [picture.naturalWidth, picture.naturalHeight]
  })
  // Higher than wide means the turn was applied; if it were lost in shrinking, the larger number
  // would come first.
  expect(size).toEqual([533, 800])

  // As a file it keeps its size, and nothing of what the camera has noted.
  const files = page.locator('fieldset').nth(1)
  await files.locator('input').setInputFiles(file('from home.jpg', photo))
  const address = await files.getByRole('link', { name: 'from home.jpg' }).getAttribute('href')
  const sent = Buffer.from(await (await fetch(new URL(address!, school.address))).arrayBuffer())
  // Guards the next check: an empty or short error answer would also lack the marker.
  expect(sent.length).toBeGreaterThan(10_000)
  expect(sent.includes('Exif')).toBe(false)
})

test('the server goes by its own rules, whatever a program asks of it', async () => {
  const [student, visitor] = [await connectTo(school, 'student'), await connectTo(school)]
  const upload = (client: typeof student, directive: string, name: string, type: string, size = script.length) =>
    client.call('upload', directive, { name, type, size })
  // A connection cut by the server rejects the fetch; turning that into 'broken' lets it be
  // compared like a status.
  const put = (address: unknown, body: string) =>
    fetch(school.address + address, { method: 'PUT', body }).then(
      answer => answer.status,
      () => 'broken',
    )

  expect((await upload(student, 'imageLoadS', 'a.html', 'text/html')).error).toBeDefined()
  // Every plain object inherits a `constructor`, so a directive looked up carelessly by name would
  // be found.
  expect((await upload(student, 'constructor', 'a.png', 'image/png')).error).toBeDefined()
  expect((await upload(visitor, 'otherLoad', 'a.txt', 'text/plain')).error).toMatchObject({ refused: true })
  expect((await upload(visitor, 'otherLoadAdm', 'a.txt', 'text/plain')).error).toBeUndefined()
  // The dots are resolved before sending, so this arrives as a PUT to /records/data.mdb, outside
  // the files, and gets 405. An address under /files that was never handed out gets 403.
  expect(await put('/files/../../records/data.mdb', script)).toBe(405)
  expect(await put('/files/unheard-of/a.txt', script)).toBe(403)

  const { result: address } = await upload(student, 'otherLoad', '../../a.html', 'text/html')
  // The order matters: 43 bytes against the announced 42 break off, yet the address stays usable
  // for the right body. Once that is stored, the address is spent and answers 403.
  expect(await put(address, `${script} `)).toBe('broken')
  expect(await put(address, script)).toBe(201)
  expect(await put(address, script)).toBe(403)

  // The same script under three names: shown as a broken picture, or saved, but never run.
  for (const [name, type, disposition] of [
    ['a.png', 'image/png', null],
    ['a.html', 'application/octet-stream', 'attachment'],
    ['a.svg', 'application/octet-stream', 'attachment'],
  ]) {
    // All three are announced as image/png, so the differing headers below must follow from the
    // name and not from the claimed type.
    const { result } = await upload(student, 'otherLoad', name!, 'image/png')
    expect(await put(result, script)).toBe(201)
    const { headers } = await fetch(school.address + result)
    expect([headers.get('content-type'), headers.get('content-disposition')]).toEqual([type, disposition])
    expect(headers.get('x-content-type-options')).toBe('nosniff')
  }
  student.close()
  visitor.close()
})

test('photos and entries of the repository are changed by those whose they are', async () => {
  const [parent, teacher] = [await connectTo(school, 'parent'), await connectTo(school, 'teacher')]
  const change = (client: typeof parent, collection: string, id: string, set: object) =>
    client.write(collection, { update: id, change: { set } }).then(({ error }) => !error)
  const picture = '/files/sample-Hill-Top-jpg/where.png'
  const [own, other] = ['GRN-S1001', 'GRN-S1005']
  expect(await change(parent, 'student', own, { picture })).toBe(true)
  // One field outside the parent's rights refuses the whole change, although the picture alone was
  // accepted just before.
  expect(await change(parent, 'student', own, { picture, points: 5 })).toBe(false)
  expect(await change(parent, 'student', other, { picture })).toBe(false)
  expect(await change(teacher, 'student', other, { picture })).toBe(true)
  const photo = { picture_url: { src: picture, filename: 'where.png' } }
  expect(await change(teacher, 'teacher', 'GRN-E104', photo)).toBe(true)
  expect(await change(teacher, 'teacher', 'GRN-E101', photo)).toBe(false)

  expect(await parent.subscribe('filerepC')).toBe(false)
  // Both removals send the same `userl` over the teacher's connection, so naming the principal
  // there does not open the first entry; the outcome depends on the entry.
  const remove = async (id: string) => !(await teacher.call('repdel1', { id, userl: 'user-principal' })).error
  expect(await remove('GRN-Sports day.jpg')).toBe(false)
  expect(await remove('GRN-Science fair.jpg')).toBe(true)
  expect((await teacher.call('cameraload', 'javascript:alert(1)')).error).toBeDefined()
  parent.close()
  teacher.close()
})

test('a file of a service at another address is saved, and the page stays', async () => {
  const page = await workshop('files')
  // Both names reach the same server but are different origins to the browser, which ignores a
  // link's download name across origins and would open the file instead.
  const elsewhere = school.address.replace('127.0.0.1', 'localhost')
  await page.addInitScript(address => {
    let config = ''
    const served = { rootAddress: address, liveAddress: address }
    const set = (built: string) => {
      config = encodeURIComponent(JSON.stringify({ ...JSON.parse(decodeURIComponent(built)), ...served }))
    }
    // The accessor catches the page's own assignment of its config: the setter decodes it, lays
    // the two addresses over it and encodes it again. Init scripts run before the page's scripts
    // on the next load, hence the reload.
    Object.defineProperty(globalThis, 'orbilaneConfig', { get: () => config, set })
  }, elsewhere)
  await page.reload()
  const films = page.locator('fieldset').nth(1)
  await films.locator('input').setInputFiles(file('plan.txt', 'The plan'))
  const link = page.getByRole('link', { name: 'Save plan.txt' })
  expect(await link.getAttribute('href')).toContain(elsewhere)
  // Waiting starts before the click, or a quick download could be missed.
  const saving = page.waitForEvent('download')
  await link.click()
  const saved = await saving
  expect(saved.suggestedFilename()).toBe('plan.txt')
  expect(readFileSync(await saved.path(), 'utf8')).toBe('The plan')
  await link.waitFor()
})

test('of photos that were loaded together one can be deleted', async () => {
  const office = await connectTo(school, 'principal')
  // Gives six entries, two sizes for each of three names. Deleting 'two' has to take both of its
  // entries, and the page shows one picture per name.
  const three = ['one', 'two', 'three'].flatMap(name =>
    ['imageLoadL', 'imageLoadS'].map(directive => ({ src: `/${name}-${directive}.png`, filename: name, directive })),
  )
  const loader = { loadedUserId: 'user-principal', loadedUserName: 'principal', creationDate: new Date() }
  const trip = { _id: 'three', schoolID: 'GRN', desc: 'The trip', attachURL: three, ...loader }
  expect((await office.write('imagesc', { insert: trip })).error).toBeUndefined()
  office.close()
  const page = await visit('principal', desk, '/resupd2')
  const photos = page.getByRole('listitem').filter({ hasText: 'The trip' })
  await press(photos, 'Delete two')
  await press(page, 'Yes, delete it!')
  await expect
    .poll(() => photos.getByRole('img').evaluateAll(all => all.map(each => each.getAttribute('alt'))))
    .toEqual(['one', 'three'])
})

test('the files of a check-up and of a message are served while their record stands, and no longer', async () => {
  const [teacher, principal] = [await connectTo(school, 'teacher'), await connectTo(school, 'principal')]
  async function attached(directive: string) {
    // The size of 4 must match the body 'text' exactly. The file is stored here before any record
    // refers to it.
    const { result: src } = await teacher.call('upload', directive, { name: 'a.txt', type: 'text/plain', size: 4 })
    await fetch(school.address + src, { method: 'PUT', body: 'text' })
    return { src, filename: 'a.txt' }
  }
  const [scan, plan] = [await attached('medLoad'), await attached('otherLoad')]
  // Asked once, without polling: access has to be gone by the time the removing call has answered.
  const served = () => Promise.all([scan, plan].map(async ({ src }) => (await fetch(school.address + src)).ok))
  const role = [...teacher.documents.values()].find(each => each.alist) as Partial<UsrRole>
  const of = role.alist!.addInfo!.classtlist!.find(each => each.id.endsWith('-5-A'))!
  const checkUp = { msgType: 'MedicalDiary', classId: of.id, studentID: 'GRN-S1001', observationDate: dateOf(today()) }
  const from = { msgRole: 'Teacher', msgFrom: `from ${actingLine('Teacher', of)}`, appr: of.id }
  const message = { ...from, school: 'GRN', msgFor: 'Class', message: 'The plan' }
  const done = (outcome: { error?: unknown }) => expect(outcome.error).toBeUndefined()

  done(await teacher.write('studentother', { insert: { ...checkUp, _id: 'scan', attachURL: [scan] } }))
  done(await teacher.write('msgstemp', { insert: { ...message, _id: 'plan', attachURL: [plan] } }))
  // The message is first written to `msgstemp` by the teacher; the principal's call then passes it
  // on by its id, which the deletion below still uses.
  done(await principal.call('addMessages', 'plan', 'user-principal'))
  expect(await served()).toEqual([true, true])
  // The records go one at a time, so [false, true] shows that each file depends on its own record
  // only.
  done(await teacher.write('studentother', { remove: 'scan' }))
  expect(await served()).toEqual([false, true])
  done(await teacher.call('msgdel1', { id: 'plan' }))
  expect(await served()).toEqual([false, false])
  teacher.close()
  principal.close()
})

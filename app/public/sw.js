// Keeps the bundle files of the present build, and a page for when nothing can be reached. Each build registers it
// under a version of its own, which drops what the one before had kept.
const version = `v7-${new URL(location.href).searchParams.get('build') ?? ''}`
const nameOf = kind => `Orbilane-${kind}-${version}`
const bundle = nameOf('bundleCache')
const pre = nameOf('preCache')
const offlinePage = '/not-connected.html'

self.addEventListener('install', event => {
  event.waitUntil(caches.open(pre).then(cache => cache.addAll([offlinePage, '/nointernet_2x_1x.png'])))
  self.skipWaiting()
})

self.addEventListener('activate', event => {
  const ours = name => /bundleCache|preCache|assetsCache/.test(name)
  const old = names => names.filter(name => ours(name) && name !== bundle && name !== pre)
  event.waitUntil(
    caches
      .keys()
      .then(names => Promise.all(old(names).map(name => caches.delete(name))))
      .then(() => self.clients.claim()),
  )
})

self.addEventListener('fetch', event => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (request.method !== 'GET' || origin !== location.origin) return
  if (pathname.startsWith('/assets/')) event.respondWith(cacheFirst(request))
  else if (request.mode === 'navigate') event.respondWith(fetch(request).catch(() => caches.match(offlinePage)))
  else if (pathname === '/nointernet_2x_1x.png') event.respondWith(fetch(request).catch(() => caches.match(request)))
})

self.addEventListener('notificationclick', event => {
  event.notification.close()
  const { clients } = self
  event.waitUntil(clients.matchAll({ type: 'window' }).then(([open]) => open?.focus() ?? clients.openWindow('/')))
})

/** A file's name tells its content: what is kept is never out of date. */
async function cacheFirst(request) {
  const kept = await caches.match(request)
  if (kept) return kept
  const answer = await fetch(request)
  if (answer.status === 200) {
    const copy = answer.clone()
    caches.open(bundle).then(cache => cache.put(request, copy))
  }
  return answer
}

// Lets a web page talk with the app that shows it. Load it before the page's own scripts:
//
//     <script src="/assets/web/bridge.js"></script>
//     const { success } = await tavrino.call('closePage', { result: 42 })
//
// Links of the page go to the app, too, since it can't see them otherwise. Outside of the app this does nothing.
(() => {
  const isInApp = window.parent !== window
  const key = new URLSearchParams(location.search).get('bridge') ?? undefined

  /** Every call has a port of its own, so that the answer reaches this very document. */
  const call = (method, argument, { port1, port2 } = new MessageChannel()) => {
    if (!isInApp) return Promise.reject(new Error('This page is not shown by the app.'))
    return new Promise((resolve) => {
      port1.onmessage = ({ data }) => resolve(data)
      window.parent.postMessage({ method, argument, key }, '*', [port2])
    })
  }
  window.tavrino = { isInApp, call: (method, argument) => call(method, argument) }
  if (!isInApp) return

  const isExternal = (address) => /^(alipays|alipay|alipayqr|weixin|wechat|intent):/i.test(address ?? '')
  const isOfPage = (address) => /^(javascript|data|blob|about):/i.test(address)

  // Pages like to try a link to another app in several ways at once.
  let lastOpen = -Infinity
  const openOnce = (address) => {
    if (Date.now() - lastOpen < 2000) return
    lastOpen = Date.now()
    call('openExternal', { url: address })
  }
  const follow = (address) => (isExternal(address) ? openOnce(address) : call('pageNavigates', address))

  addEventListener('click', (event) => {
    const link = event.target instanceof Element && event.target.closest('a[href]')
    if (!link || event.defaultPrevented || isOfPage(link.href)) return
    const isPlaceOfPage = link.hash && link.href.split('#')[0] === location.href.split('#')[0]
    if (isPlaceOfPage) return
    event.preventDefault()
    follow(link.href)
  }, true)
  addEventListener('submit', (event) => {
    if (!isExternal(event.target.action)) return
    event.preventDefault()
    openOnce(event.target.action)
  }, true)
  window.open = (address) => {
    if (address) follow(new URL(address, document.baseURI).href)
    return null
  }
  // Where the page's scripts lead. Browsers don't tell it to pages without an origin, which are files of the app, and Firefox
  // tells it of web pages only, so there just real links lead into the app. A page that only passes on to another one may do
  // so by itself, or the way back would end there.
  window.navigation?.addEventListener('navigate', (event) => {
    const { navigationType, destination, formData, downloadRequest } = event
    const isOwnWay = destination.sameDocument || isOfPage(destination.url) || formData || downloadRequest != null
    const isNext = navigationType === 'push' || (navigationType === 'replace' && !/^https?:/.test(destination.url))
    if (isOwnWay || !isNext) return
    event.preventDefault()
    follow(destination.url)
  })
  window.alert = (message) => void call('pageAlerts', String(message))

  // Some pages reach for other apps by the address of a hidden frame.
  const tryFrame = (frame) => isExternal(frame.getAttribute('src')) && openOnce(frame.getAttribute('src'))
  const tryFrames = () => document.querySelectorAll('iframe').forEach(tryFrame)
  new MutationObserver(tryFrames).observe(document, {
    subtree: true, childList: true, attributes: true, attributeFilter: ['src'],
  })

  addEventListener('DOMContentLoaded', async () => {
    const line = new MessageChannel()
    const { isDebugging, greeting } = await call('pageReady', document.title, line)
    // From a page that goes, the app hears only what comes by a port that it knows.
    addEventListener('pagehide', ({ persisted }) => {
      if (!persisted) line.port1.postMessage({ method: 'pageLeaves', argument: greeting })
    })
    if (isDebugging) trace()
  })

  /** Lets a developer follow taps and closings in the app's log. */
  function trace() {
    const clip = (text, limit) => (text.length > limit ? `${text.slice(0, limit)}...` : text)
    const send = (event, extra) => call('debugLog', {
      source: 'injected',
      event,
      href: clip(location.origin + location.pathname, 200),
      title: clip(document.title, 120),
      readyState: document.readyState,
      ts: Date.now(),
      extra,
    })
    const describe = (element) => {
      const text = clip((element.innerText ?? '').replace(/\s+/g, ' ').trim(), 80)
      const classes = [...element.classList].slice(0, 3).join('.')
      return [
        element.tagName.toLowerCase(), element.id && `#${element.id}`, classes && `.${classes}`, text && `text=${text}`,
      ].filter(Boolean).join(' ')
    }
    let last = { target: '', time: -Infinity }
    addEventListener('click', ({ target }) => {
      if (!(target instanceof Element)) return
      const text = describe(target.closest('button, a, [role="button"], [onclick]') ?? target)
      if (text === last.target && Date.now() - last.time < 180) return
      last = { target: text, time: Date.now() }
      send('dom.click', { target: text })
    }, true)
    window.tavrino.call = (method, argument) => {
      const payload = clip(JSON.stringify(argument ?? null), 200)
      if (method === 'closePage') send('window.prompt', { method, payload })
      return call(method, argument)
    }
  }
})()

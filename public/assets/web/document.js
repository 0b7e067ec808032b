// The app says in the address how its documents shall look; a browser that opens them has its own settings.
{
  const root = document.documentElement
  const wishes = new URLSearchParams(location.search)
  const theme = wishes.get('theme')
  if (theme === 'light' || theme === 'dark') root.dataset.theme = theme

  const show = (language) => {
    root.lang = language
    for (const article of document.querySelectorAll('article')) article.hidden = article.lang !== language
    for (const button of document.querySelectorAll('nav button'))
      button.setAttribute('aria-pressed', String(button.lang === language))
    document.title = document.querySelector('article:not([hidden]) h1').textContent
  }
  addEventListener('DOMContentLoaded', () => {
    const wish = wishes.get('lang') || navigator.language
    show(!wish.startsWith('zh') ? 'en' : /TW|HK|MO|Hant/.test(wish) ? 'zh-TW' : 'zh-CN')
    document.querySelector('nav').hidden = false
    for (const button of document.querySelectorAll('nav button')) button.onclick = () => show(button.lang)
  })
}

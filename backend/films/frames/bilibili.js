// The bridge by which the app steers a film element and hears of it: { event, value } comes from here, { call, value } goes
// to one of the functions. Bilibili's own page has none.
const film = document.querySelector('video')
const say = (event, value) => parent.postMessage(JSON.stringify({ event, value }), '*')

film.playsInline = true
window.bilibiliPlaybackRate ??= 1
const keepSpeed = () => {
  film.playbackRate = window.bilibiliPlaybackRate
}
const functions = {
  bilibiliPlay: () =>
    film.play().then(
      () => say('play_invoked', 'resolved'),
      (error) => say('play_error', error.message),
    ),
  bilibiliPause: () => film.pause(),
  bilibiliSeek(milliseconds) {
    film.currentTime = milliseconds / 1000
  },
  bilibiliSetSpeed(speed) {
    window.bilibiliPlaybackRate = speed
    keepSpeed()
  },
}
addEventListener('message', ({ source, data }) => {
  if (source !== parent) return
  const { call, value } = JSON.parse(data)
  functions[call]?.(value)
})

const tellDuration = () => film.duration && say('duration', film.duration * 1000)
const tellReady = (reason) => say('media_ready', reason)
const reports = {
  timeupdate: () => say('position', film.currentTime * 1000),
  durationchange: tellDuration,
  play: () => say('state', 'playing'),
  pause: () => say('state', 'paused'),
  ended: () => say('state', 'ended'),
  waiting: () => say('state', 'buffering'),
  loadedmetadata() {
    tellReady('loadedmetadata')
    tellDuration()
  },
  canplay: () => tellReady('canplay'),
  error: () => say('video_error', String(film.error?.code ?? 'unknown')),
}
for (const [event, report] of Object.entries(reports)) film.addEventListener(event, report)
film.addEventListener('play', keepSpeed)
film.addEventListener('canplay', keepSpeed)

say('video_found', 1)
say('bridge_ready', true)
if (film.readyState >= 1) tellReady('initial_ready_state')
tellDuration()

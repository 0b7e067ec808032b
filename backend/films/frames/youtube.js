// Speaks with the page around it as YouTube's player does, and has its habits: it answers only once it was greeted, and a film
// that is sent elsewhere before it has begun begins.
const film = document.querySelector('video')
let isGreeted = false
let hasBegun = false

const say = (event, info) => {
  if (isGreeted) parent.postMessage(JSON.stringify({ event, info, id: 1, channel: 'widget' }), '*')
}
const getState = () => {
  if (film.ended) return 0
  if (film.paused) return hasBegun ? 2 : 5
  return film.readyState < 3 || film.seeking ? 3 : 1
}
const tell = () =>
  say('infoDelivery', { playerState: getState(), currentTime: film.currentTime, duration: film.duration || 0 })

const commands = {
  playVideo: () => film.play().catch(() => {}),
  pauseVideo: () => film.pause(),
  seekTo(seconds) {
    film.currentTime = seconds
    if (getState() !== 2) film.play().catch(() => {})
  },
  setPlaybackRate(rate) {
    film.playbackRate = rate
  },
  addEventListener() {},
}

addEventListener('message', ({ source, data }) => {
  if (source !== parent) return
  const { event, func, args = [] } = JSON.parse(data)
  if (event === 'listening' && !isGreeted) {
    isGreeted = true
    say('initialDelivery', { playerState: getState(), duration: film.duration || 0 })
    say('onReady')
  }
  if (event === 'command') commands[func]?.(...args)
})
film.addEventListener('play', () => {
  hasBegun = true
})
film.addEventListener('error', () => say('onError', 5))
for (const change of ['playing', 'pause', 'ended', 'waiting', 'seeked', 'timeupdate', 'durationchange'])
  film.addEventListener(change, tell)

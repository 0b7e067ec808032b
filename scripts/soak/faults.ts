import type { Phone } from './Phone'

/** What goes wrong. All but the ends of pages last until the next repair. */
export const faults: Readonly<Record<string, (phone: Phone) => Promise<unknown>>> = {
  tunnel: (phone) => phone.setNetwork('none'),
  lostAnswers: (phone) => phone.setNetwork('lossy'),
  repeatedRequests: (phone) => phone.setNetwork('repeating'),
  lateAnswers: (phone) => phone.setNetwork('late'),
  fullStorage: (phone) => phone.fillStorage(),
  wrongClock: ({ trial, context }) =>
    context.clock.setSystemTime(trial.now() + trial.random.oneOf([-1, 1]) * 24 * 60 * 60 * 1000),
  async refusal({ trial }) {
    const behaviour = trial.random.oneOf([{ status: 503 }, { status: 500 }, { breakAfter: 0 }])
    trial.spoil(trial.random.oneOf(['/data/*', '/api/*']), behaviour)
  },
  /** The server has ended the session, as it does when a password is set on another phone. */
  expired: async ({ trial }) => trial.spoil('/api/*', { code: 401, times: 1 }),
  restart: ({ trial }) => trial.restartServer(trial.random.upTo(3000)),
  reload: (phone) => phone.reload(),
  kill: (phone) => phone.kill(),
  secondTab: (phone) => phone.openTab({ isFormerClosed: phone.trial.random.happens(0.5) }),
  secondPhone: async ({ trial }) => trial.phones.length < 2 && trial.addPhone(),
  midnight: async ({ trial }) => trial.now() < trial.midnight && trial.moveClocks(trial.midnight - trial.now() + 1000),
}

import { signs } from '#/ui/icon'
/** Signs of ways to reach the makers, as lines on 24 × 24. */
export const contactSigns = {
  support: 'M4 14v-2a8 8 0 0 1 16 0v2M4 13h3v6H5a1 1 0 0 1-1-1zM20 13h-3v6h2a1 1 0 0 0 1-1zM19 19c0 2-2 2.5-5 2.5',
  link: signs.link,
  qr: 'M4 4h6v6H4zM14 4h6v6h-6zM4 14h6v6H4zM14 14h2v2M20 14v2M14 20h2M18 18h2v2',
  send: 'M21 3 3 10l7 3 3 7zM10 13l5-5',
  at: 'M16 8v5a2.5 2.5 0 0 0 5 0v-1a9 9 0 1 0-3.5 7.1M16 12a4 4 0 1 1-8 0 4 4 0 0 1 8 0z',
  download: signs.download,
  outward: 'M7 17 17 7M9 7h8v8',
} as const

import { signs } from '#/ui/icon'
/** Signs of the player, as paths for `LineIcon`. */
export const lines = {
  left: signs.left,
  right: 'M9 5l7 7-7 7',
  list: 'M4 6h11M4 12h11M4 18h6M15 15.500v5l4-2.500z',
  play: signs.play,
  pause: signs.pause,
  failed: 'M12 7.500v5.500M12 16.500v.01M12 3a9 9 0 1 1 0 18 9 9 0 1 1 0-18',
  close: signs.cross,
  sequence: 'M4 6h16M4 12h16M4 18h11M17 15l3 3-3 3',
  listLoop: 'M17 3l3 3-3 3M4 11V9a3 3 0 0 1 3-3h13M7 21l-3-3 3-3M20 13v2a3 3 0 0 1-3 3H4',
  single: 'M17 3l3 3-3 3M4 11V9a3 3 0 0 1 3-3h13M7 21l-3-3 3-3M20 13v2a3 3 0 0 1-3 3H4M11 10.500l1.500-1v5',
  shuffle:
    'M17 4l3 3-3 3M4 7h3.500c5 0 5 10 10 10H20M17 14l3 3-3 3M4 17h3.500c1.500 0 2.500-.9 3.300-2.100M13.700 9.100C14.500 7.900 15.800 7 17.500 7H20',
} as const

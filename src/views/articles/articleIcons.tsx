import { LineIcon, signs } from '#/ui/icon'

const paths = {
  play: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM10 8.5v7l5.5-3.5z',
  person: 'M12 12a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM4.5 20.5a7.5 7.5 0 0 1 15 0',
  heart: 'M12 20.5S3.5 15.5 3.5 9.3A4.7 4.7 0 0 1 12 6.5a4.7 4.7 0 0 1 8.5 2.8c0 6.2-8.5 11.2-8.5 11.2z',
  share: 'M12 15V3.5M7.5 8 12 3.5 16.5 8M5 12v7.5a1 1 0 0 0 1 1h12a1 1 0 0 0 1-1V12',
  list: 'M8.5 6H20M8.5 12H20M8.5 18H20M4 6h.01M4 12h.01M4 18h.01',
  filter: 'M4 6h16M7 12h10M10 18h4',
  text: 'M5 5h14M5 10h14M5 15h9M5 20h5',
  film: 'M4 5.5h16v13H4zM10 9.5v5l4-2.5z',
  videoCamera: 'M3.5 7H15v10H3.5zM15 10.7l5.5-3.2v9L15 13.3',
  link: signs.link,
  document: 'M6 3.5h8l4.5 4.5v12.5H6zM13.5 3.5v5h5M9 13h6M9 16.5h6',
  story: 'M12 4l1.8 4.7L18.5 10.5l-4.7 1.8L12 17l-1.8-4.7-4.7-1.8 4.7-1.8zM18.5 16.5v4M16.5 18.5h4',
  camera: 'M4 8h3.5L9 5.5h6L16.5 8H20v11H4zM12 16.5a3.2 3.2 0 1 0 0-6.4 3.2 3.2 0 0 0 0 6.4z',
} as const

/** The signs around articles, in the colour of the text beside them. */
export const ArticleIcon = ({ name, size = 20 }: { name: keyof typeof paths; size?: number }) => (
  <LineIcon path={paths[name]} size={size} />
)

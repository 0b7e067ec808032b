/**
 * Whether a page came in place of a file. The networks of hotels and trains send one, and so do servers of single-page
 * apps when there is no such file.
 */
export const isPage = ({ headers }: Response): boolean => headers.get('content-type')?.startsWith('text/html') === true

/** Where a page shows the film of the article that plays: `<Visual of={articleFilm} />`. */
export const articleFilm = 'article'

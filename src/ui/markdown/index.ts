export { type DrawLink, Markdown } from './Markdown'
export { markdownToPlainText } from './markdownToPlainText'

export { NewsItems, Thoughts } from './news.ts'
export { WebPages } from './webPage.ts'

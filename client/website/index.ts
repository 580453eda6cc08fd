export { NewsList } from './News.tsx'

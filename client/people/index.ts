export { TopStdHeader } from './TopStdHeader.tsx'

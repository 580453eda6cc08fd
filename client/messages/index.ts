export { Hello } from './Hello.tsx'
export { MessageList } from './MessageList.tsx'

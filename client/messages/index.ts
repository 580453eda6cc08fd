export { Hello } from './Hello.tsx'
export { MessageList } from './MessageList.tsx'
export { MsgFormNotifyOth } from './MsgFormNotifyOth.tsx'

export { Attachments } from './Attachments.tsx'
export { Hello } from './Hello.tsx'
export { MessageList } from './MessageList.tsx'
export { MsgFormNotifyOth } from './MsgFormNotifyOth.tsx'

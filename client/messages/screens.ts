/**
 * Gives for each screen that the routes name the type of its module.
 */
export interface Screens {
  approveMsg: typeof import('./approveMsg.tsx')
  msgList: typeof import('./msgList.tsx')
  msgWrite: typeof import('./msgWrite.tsx')
  msgsRejection: typeof import('./msgsRejection.tsx')
  schlAnnounce: typeof import('./schlAnnounce.tsx')
}

export interface MessagePublications {
  /** Messages and comments that wait for the signed-in user's approval, and the user's own that wait or were refused. */
  messagesApproveNew(): void
}

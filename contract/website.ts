export interface WebsiteMethods {
  /** Whether the school takes applications, and for which classes. */
  chkAdm(school: string): { open: boolean; openFor?: string }
}

export interface WebsitePublications {
  /** The school's web page with all its news and thoughts of the day. */
  sklwebfull(school: string): void
  /** The groups and courses that the school shows to everyone. */
  course(school: string): void
}

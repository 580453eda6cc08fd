export interface PeopleMethods {
  /** Take an entry out of the school's repository of pictures, or of that of other files. Its files stay: texts show them. */
  repdel1(entry: RepositoryEntry): void
  repdel2(entry: RepositoryEntry): void
  /** File a photo or a video that was just uploaded in the school's repositories. */
  cameraload(address: string): void
  videoload(address: string): void
}

export interface RepositoryEntry {
  id: string
  /** Who asks; services go by the session instead. */
  userl: string
}

export interface PeoplePublications {
  /** The school's repository of pictures. */
  filerepC(): void
  /** The school's repository of other files. */
  filerepF(): void
}

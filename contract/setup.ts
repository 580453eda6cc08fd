import type { Doc } from './collections.ts'
import type { Found, IndexName, SearchProps } from './search.ts'

export interface SetupMethods {
  /** What a search index that runs on the server finds in the asker's school. */
  search(index: IndexName, text: string, props: SearchProps): Found<Doc>
  /** Answers the connection probe with the client's own time. */
  'connectivity.ping'(clientTime: number): number
  /** The key of the vendor's web map; empty when the service has none. */
  gapu(): string
}

export interface SetupPublications {
  /** What everyone may know of a school: its record without secrets, its switches, web page and news. */
  sklweb(school: string): void
  /** The same without the news. */
  sklwebmini(school: string): void
  /** The signed-in user's own school. */
  schools(): void
  /** The classes, groups and bus routes that the signed-in user may open. */
  classes1(userId?: string): void
  /** One class, group or bus route. */
  classesone(classId: string): void
}

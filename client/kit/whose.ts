import { createContext } from 'preact'

/** The id of what names the row around: a child, a fee. A button in it says that too, for whoever hears it by itself. */
export const Whose = createContext<string | undefined>(undefined)

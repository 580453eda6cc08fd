import { createContext, type HTMLAttributes } from 'preact'
import { useId } from 'preact/hooks'

/** The id of what names the row around: a child, a fee. A button in it says that too, for whoever hears it by itself. */
export const Whose = createContext<string | undefined>(undefined)

interface Props extends HTMLAttributes<HTMLElement> {
  as?: 'article' | 'li' | 'section'
  name: string | undefined
}

/** A card or an entry about somebody or something, whose name its buttons say too. */
export function Named({ as: Tag = 'article', name, children, ...rest }: Props) {
  const id = useId()
  return (
    <Whose.Provider value={name && id}>
      <Tag aria-label={name} {...(rest as object)}>
        <span id={id} hidden role="img" aria-label={name} />
        {children}
      </Tag>
    </Whose.Provider>
  )
}

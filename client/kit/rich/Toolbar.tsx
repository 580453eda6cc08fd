/*
 * Shows the offered tools in their groups and turns a click or choice into an editor command, a
 * dialog or a call of onOwn. ToolControl draws a select for tools with options, a colour input for
 * colours and a button for the rest. What is marked as on is read from the editor during the
 * render, so the parent has to draw the toolbar again after each step of the editor, as useEditor
 * brings about.
 */
import { useSignal } from '@preact/signals'
import type { Editor } from '@tiptap/core'
import type { ComponentChildren } from 'preact'
import type { RichTool } from '../../../contract/fields.ts'
import { IconButton } from '../Button.tsx'
import { type Own, type Tool, textLook, toolGroups, tools } from './tools.ts'

interface Props {
  editor: Editor
  offered: (tool: RichTool) => boolean
  /** What the input does itself, and which of it is going on. */
  onOwn: (own: Own) => void
  going: Partial<Record<Own, boolean>>
}

const keep = (event: Event) => event.preventDefault()

/** One stop for the tabulator; arrows move within. On a narrow screen it is one line that scrolls. */
export function Toolbar({ editor, offered, onOwn, going }: Props) {
  const groups = toolGroups.map(group => group.filter(offered)).filter(group => group.length)
  // The tool that the tabulator reaches, at first the first one shown, so at least one must be
  // offered. Focus on another control moves it there.
  const stop = useSignal(groups[0]![0]!)
  const move = (event: KeyboardEvent & { currentTarget: HTMLElement }) => {
    const all = [...event.currentTarget.querySelectorAll<HTMLElement>('button, select, input')]
    const here = all.indexOf(event.target as HTMLElement)
    // The remainder and at() together wrap round: with 5 controls, right from the last gives 5 % 5
    // = 0, the first, and left from the first gives -1, the last. Other keys give undefined and
    // keep their usual effect, such as up and down in a select.
    const to = { ArrowRight: here + 1, ArrowLeft: here - 1, Home: 0, End: -1 }[event.key]
    if (to === undefined) return
    event.preventDefault()
    all.at(to % all.length)!.focus()
  }
  return (
    <div
      role="toolbar"
      aria-label="Formatting"
      class="scrolls-sideways sticky top-0 z-10 flex rounded-t-field border-base-300 border-b sm:flex-wrap"
      onKeyDown={move}
    >
      {groups.map(group => (
        <div key={group[0]} class="flex shrink-0 border-base-300 not-first:border-l">
          {group.map(name => (
            <ToolControl
              key={name}
              tool={tools[name]}
              editor={editor}
              onOwn={onOwn}
              going={going}
              tabIndex={name === stop.value ? 0 : -1}
              onFocus={() => (stop.value = name)}
            />
          ))}
        </div>
      ))}
    </div>
  )
}

interface ControlProps extends Omit<Props, 'offered'> {
  tool: Tool
  tabIndex: number
  onFocus: () => void
}

function ToolControl({ tool, editor, onOwn, going, ...stop }: ControlProps) {
  const { icon: Icon, label } = tool
  const named = { 'aria-label': label, title: label, ...stop }
  if ('options' in tool) {
    // Asked anew in each render, because the table tool offers other options inside a table than
    // outside. Where no option holds, findIndex gives -1, which is the hidden entry with the
    // tool's name.
    const options = tool.options(editor)
    return (
      <Overlaid icon={<Icon size={20} />}>
        <select
          {...named}
          class="absolute inset-0 cursor-pointer opacity-0"
          value={options.findIndex(option => option.on?.(editor))}
          onChange={event => {
            const { command } = options[Number(event.currentTarget.value)]!
            // Back to the hidden entry once the choice has been read. Otherwise choosing the same
            // option twice, say to add two rows, would raise no second change event.
            event.currentTarget.value = '-1'
            command(editor.chain().focus()).run()
          }}
        >
          <option value={-1} hidden>
            {label}
          </option>
          {options.map((option, i) => (
            <option key={option.label} value={i}>
              {option.label}
            </option>
          ))}
        </select>
      </Overlaid>
    )
  }
  if ('colour' in tool)
    return (
      <Overlaid icon={<Icon size={20} />}>
        <input
          {...named}
          type="color"
          class="absolute inset-0 h-full w-full cursor-pointer opacity-0"
          onChange={event => textLook(tool.colour, event.currentTarget.value)(editor.chain().focus()).run()}
        />
      </Overlaid>
    )
  // Own tools have their state from the input, others from the cursor; a tool with neither is
  // never shown as pressed.
  const on = 'own' in tool ? going[tool.own] : 'on' in tool && tool.on?.(editor)
  return (
    <IconButton
      icon={Icon}
      label={label}
      title={label}
      {...stop}
      class={on ? 'btn-active' : ''}
      busy={tool === tools.picture && on}
      aria-pressed={on}
      // The text keeps the cursor, and a phone its keyboard.
      onMouseDown={keep}
      onClick={() => {
        if ('own' in tool) onOwn(tool.own)
        else if ('ask' in tool) tool.ask(editor)
        else tool.command(editor.chain().focus()).run()
      }}
    />
  )
}

/** A control of the browser's own, with a picture in its place. */
const Overlaid = ({ icon, children }: { icon: ComponentChildren; children: ComponentChildren }) => (
  <span class="btn btn-ghost btn-square relative has-focus-visible:outline-2">
    {icon}
    {children}
  </span>
)

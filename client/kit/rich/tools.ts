/*
 * Describes each tool of the toolbar as data: its icon, its label and one way of working, which
 * Toolbar recognises by the key that is present. Commands only add steps to a chain that the
 * toolbar opens with focus and then runs, while the link and video tools open a dialog and run
 * their own chain afterwards. Names of marks, nodes and attributes must match those registered in
 * extensions.ts, since the editor finds them by these strings.
 */
import type { ChainedCommands, Editor } from '@tiptap/core'
import {
  ALargeSmall,
  AlignLeft,
  Baseline,
  Bold,
  CircleQuestionMark,
  CodeXml,
  Film,
  Highlighter,
  ImagePlus,
  Italic,
  Link,
  List,
  ListOrdered,
  type LucideIcon,
  Maximize2,
  Minus,
  Pilcrow,
  Redo2,
  RemoveFormatting,
  Strikethrough,
  Subscript,
  Superscript,
  Table,
  TypeOutline,
  Underline,
  Undo2,
  UnfoldVertical,
} from 'lucide-preact'
import type { RichTool } from '../../../contract/fields.ts'
import { isSafe } from '../../core/navigation/links.ts'
import { ask, tell } from '../../core/work/notices.ts'
import { frameOf, kindOf } from '../files/media.ts'
import { look } from './extensions.ts'

/**
 * Adds steps and returns the chain without running it. The caller does that once at the end, so
 * all steps make one transaction.
 */
type Command = (chain: ChainedCommands) => ChainedCommands

interface Option {
  label: string
  command: Command
  /** Whether it holds at the cursor. */
  on?: (editor: Editor) => boolean
}

/** What the input does itself. */
export type Own = 'picture' | 'full' | 'source'

/**
 * Each tool has just one of command, ask, options, colour and own; Toolbar tests for these keys to
 * pick the control.
 */
export type Tool = { icon: LucideIcon; label: string } & (
  | { command: Command; on?: (editor: Editor) => boolean }
  | { ask: (editor: Editor) => unknown }
  | { options: (editor: Editor) => Option[] }
  | { colour: 'color' | 'backgroundColor' }
  | { own: Own }
)

const mark = (icon: LucideIcon, label: string, name: string): Tool => ({
  icon,
  label,
  command: chain => chain.toggleMark(name),
  on: editor => editor.isActive(name),
})

const list = (icon: LucideIcon, label: string, name: string): Tool => ({
  icon,
  label,
  // Inside a list of the other kind this changes the kind; inside one of the same kind it lifts
  // the entries out.
  command: chain => chain.toggleList(name, 'listItem'),
  on: editor => editor.isActive(name),
})

/**
 * Without a value only this one look goes: text in Arial at 14px whose size is cleared stays in
 * Arial. The last step drops the span when no look is left on it.
 */
export const textLook = (name: string, value: string | null): Command =>
  value
    ? chain => chain.setMark('textStyle', { [name]: value })
    : chain => chain.setMark('textStyle', { [name]: null }).removeEmptyTextStyle()

/** One look of the text out of several, or none of its own. */
const looks = (icon: LucideIcon, label: string, name: string, values: string[]): Tool => ({
  icon,
  label,
  options: () =>
    [null, ...values].map(value => ({
      label: value ?? 'Standard',
      command: textLook(name, value),
      // Text without this look gives null and so matches Standard. A pasted size of 13px matches
      // no option, and the select then shows the tool's name.
      on: editor => (editor.getAttributes('textStyle')[name] ?? null) === value,
    })),
})

const heading = (level: 1 | 2 | 3 | 4): Option => ({
  label: `Heading ${level}`,
  command: chain => chain.setHeading({ level }),
  on: editor => editor.isActive('heading', { level }),
})
const styles: Option[] = [
  {
    label: 'Text',
    command: chain => chain.clearNodes(),
    // The select shows the first option that holds, so a heading inside a quotation appears as the
    // heading.
    on: editor => !['heading', 'blockquote', 'codeBlock'].some(name => editor.isActive(name)),
  },
  ...([1, 2, 3, 4] as const).map(heading),
  { label: 'Quotation', command: chain => chain.setBlockquote(), on: editor => editor.isActive('blockquote') },
  { label: 'Code', command: chain => chain.setCodeBlock(), on: editor => editor.isActive('codeBlock') },
]

const alignments = ['left', 'center', 'right', 'justify'].map(
  (side): Option => ({
    label: side[0]!.toUpperCase() + side.slice(1),
    command: chain => chain.setTextAlign(side),
    on: editor => editor.isActive({ textAlign: side }),
  }),
)

const lineHeights = [null, '1', '1.2', '1.5', '2', '3'].map(
  (lineHeight): Option => ({
    label: lineHeight ?? 'Standard',
    // A selection can span paragraphs and headings, and each call reaches only its own kind of
    // node. Null takes the line height away.
    command: chain => chain.updateAttributes('paragraph', { lineHeight }).updateAttributes('heading', { lineHeight }),
    on: editor => editor.isActive({ lineHeight }),
  }),
)

const newTables = [2, 3, 4, 5, 6, 7].map(
  (cols): Option => ({
    label: `${cols} columns`,
    // The cursor stands in the new table after insertTable, which is how updateAttributes finds
    // it. The key is the one that BroughtLooks registers, and it is written out as a width style.
    command: chain => chain.insertTable({ rows: 3, cols }).updateAttributes('table', { [look('width')]: '100%' }),
  }),
)
/**
 * None of these has a state to show, so the select returns to the tool's name after each.
 */
const tableChanges: Option[] = [
  { label: 'Add a row', command: chain => chain.addRowAfter() },
  { label: 'Add a column', command: chain => chain.addColumnAfter() },
  { label: 'Join or split cells', command: chain => chain.mergeOrSplit() },
  { label: 'Remove the row', command: chain => chain.deleteRow() },
  { label: 'Remove the column', command: chain => chain.deleteColumn() },
  { label: 'Remove the table', command: chain => chain.deleteTable() },
]

/** The address that people mean: they rarely type what stands before a name. */
function linkAddress(address: string): string | undefined {
  if (isSafe(address) || /^[/#]/.test(address)) return address
  if (/^[^\s/:@]+@[^\s/:@]+$/.test(address)) return `mailto:${address}`
  return /^[\w-]+(\.[\w-]+)+(?=[:/?#]|$)\S*$/.test(address) ? `https://${address}` : undefined
}

async function askLink(editor: Editor) {
  const [typed] =
    (await ask({
      title: 'Link',
      inputs: [{ label: 'Address', value: editor.getAttributes('link').href ?? '', placeholder: 'https://' }],
      confirm: 'Set',
      cancel: 'Cancel',
      // An empty address passes, because that is how a link is removed.
      refuse: ([address = '']) =>
        address && !linkAddress(address) ? 'This is no address of a page, a mail or a phone.' : undefined,
    })) ?? []
  // Cancelled, which is not the same as an emptied field: nothing changes.
  if (typed === undefined) return
  const href = linkAddress(typed)
  // Widens the selection to the whole link around the cursor, so that it is changed or removed in
  // one piece. editor.state stays as it was until run, so the test below still sees the user's own
  // selection: a bare cursor outside a link gets the typed text inserted as a link.
  const chain = editor.chain().focus().extendMarkRange('link')
  if (!href) chain.unsetLink().run()
  else if (editor.state.selection.empty && !editor.isActive('link'))
    chain.insertContent({ type: 'text', text: typed, marks: [{ type: 'link', attrs: { href } }] }).run()
  else chain.setLink({ href }).run()
}

const isFilm = (address: string) => ['site', 'video'].includes(kindOf(address)) && isSafe(address)

async function askVideo(editor: Editor) {
  const [address] =
    (await ask({
      title: 'Video',
      inputs: [{ label: 'Address', placeholder: 'https://' }],
      confirm: 'Insert',
      cancel: 'Cancel',
      refuse: ([typed = '']) =>
        isFilm(typed)
          ? undefined
          : 'Only videos on YouTube or Vimeo and addresses that end in .mp4 can stand in a text.',
    })) ?? []
  // The video node calls frameOf again on the stored src to choose between player and file, so
  // frameOf must also recognise the addresses that it returns itself.
  if (address)
    editor
      .chain()
      .focus()
      .insertContent({ type: 'video', attrs: { src: frameOf(address) ?? address } })
      .run()
}

/**
 * The line on Tab depends on the keydown handler in editor.ts, which lets Tab leave the text when
 * the cursor is further inside a list entry.
 */
const keys = `Ctrl B, I, U: bold, italic, underlined
Ctrl Z, Ctrl Shift Z: undo, redo
Shift Enter: a new line in the same paragraph
Tab, Shift Tab at the start of a list entry: deeper, back
Shift Tab: to the toolbar, there with the arrows`

/**
 * The type demands an entry for each RichTool. Nothing checks toolGroups in that way, and a tool
 * that is missing there does not appear.
 */
export const tools: Record<RichTool, Tool> = {
  style: { icon: Pilcrow, label: 'Style', options: () => styles },
  bold: mark(Bold, 'Bold', 'bold'),
  italic: mark(Italic, 'Italic', 'italic'),
  underline: mark(Underline, 'Underline', 'underline'),
  strike: mark(Strikethrough, 'Strike through', 'strike'),
  superscript: mark(Superscript, 'Superscript', 'superscript'),
  subscript: mark(Subscript, 'Subscript', 'subscript'),
  clear: { icon: RemoveFormatting, label: 'Clear formatting', command: chain => chain.unsetAllMarks().clearNodes() },
  font: looks(TypeOutline, 'Font', 'fontFamily', [
    'Arial',
    'Courier New',
    'Georgia',
    'Tahoma',
    'Times New Roman',
    'Verdana',
  ]),
  size: looks(ALargeSmall, 'Size', 'fontSize', ['10px', '12px', '14px', '18px', '24px', '36px']),
  colour: { icon: Baseline, label: 'Text colour', colour: 'color' },
  marker: { icon: Highlighter, label: 'Marker', colour: 'backgroundColor' },
  lineHeight: { icon: UnfoldVertical, label: 'Line height', options: () => lineHeights },
  bullets: list(List, 'Bulleted list', 'bulletList'),
  numbers: list(ListOrdered, 'Numbered list', 'orderedList'),
  align: { icon: AlignLeft, label: 'Alignment', options: () => alignments },
  table: { icon: Table, label: 'Table', options: editor => (editor.isActive('table') ? tableChanges : newTables) },
  link: { icon: Link, label: 'Link', ask: askLink },
  picture: { icon: ImagePlus, label: 'Picture', own: 'picture' },
  video: { icon: Film, label: 'Video', ask: askVideo },
  rule: { icon: Minus, label: 'Line across', command: chain => chain.setHorizontalRule() },
  undo: { icon: Undo2, label: 'Undo', command: chain => chain.undo() },
  redo: { icon: Redo2, label: 'Redo', command: chain => chain.redo() },
  full: { icon: Maximize2, label: 'Full screen', own: 'full' },
  source: { icon: CodeXml, label: 'Markup', own: 'source' },
  help: { icon: CircleQuestionMark, label: 'Help', ask: () => tell('Keys', keys) },
}

/** In the order of the toolbar: what people need most is in view on a phone. */
export const toolGroups: RichTool[][] = [
  ['bold', 'italic', 'underline', 'bullets', 'numbers', 'link', 'picture'],
  ['style', 'size', 'colour', 'align'],
  ['table', 'video', 'rule'],
  ['font', 'marker', 'lineHeight', 'strike', 'superscript', 'subscript', 'clear'],
  ['undo', 'redo', 'full', 'source', 'help'],
]

import { Extension, Mark, Node } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { Table, TableCell, TableHeader, TableRow } from '@tiptap/extension-table'
import { TextAlign } from '@tiptap/extension-text-align'
import { BackgroundColor, Color, FontFamily, FontSize, LineHeight, TextStyle } from '@tiptap/extension-text-style'
import type { TagParseRule } from '@tiptap/pm/model'
import { StarterKit } from '@tiptap/starter-kit'
import { isSafe } from '../../core/navigation/links.ts'
import { frameOf } from '../files/media.ts'

const script = (name: string, tag: string, other: string) =>
  Mark.create({ name, excludes: other, parseHTML: () => [{ tag }], renderHTML: () => [tag, 0] })

/** A film: of a video site in its player, any other by its file. */
const Video = Node.create({
  name: 'video',
  group: 'block',
  atom: true,
  draggable: true,
  addAttributes: () => ({
    src: { parseHTML: element => (element.querySelector('source') ?? element).getAttribute('src') },
    width: { default: null },
    height: { default: null },
  }),
  parseHTML: () => [{ tag: 'iframe' }, { tag: 'video' }],
  renderHTML: ({ HTMLAttributes }) =>
    frameOf(HTMLAttributes.src)
      ? ['iframe', { width: 640, height: 360, ...HTMLAttributes }]
      : ['video', { controls: '', ...HTMLAttributes }],
})

export const look = (property: string) => `look ${property}`

const styled = (...properties: string[]) =>
  Object.fromEntries(
    properties.map(property => [
      look(property),
      {
        default: null,
        parseHTML: ({ style }: HTMLElement) => style.getPropertyValue(property) || null,
        renderHTML: ({ [look(property)]: value }: Record<string, string | null>) =>
          value ? { style: `${property}: ${value}` } : {},
      },
    ]),
  )

/** Looks that texts bring along and no tool sets. They stay when the text is changed. */
const BroughtLooks = Extension.create({
  name: 'broughtLooks',
  addGlobalAttributes: () => [
    { types: ['paragraph', 'heading'], attributes: styled('margin-left') },
    { types: ['image'], attributes: styled('width', 'float') },
    { types: ['table', 'tableCell', 'tableHeader'], attributes: styled('width') },
    { types: ['tableRow', 'tableCell', 'tableHeader'], attributes: styled('background-color', 'vertical-align') },
  ],
})

export const extensions = [
  StarterKit.configure({
    link: {
      openOnClick: false,
      defaultProtocol: 'https',
      HTMLAttributes: { rel: 'noopener noreferrer' },
      isAllowedUri: address => isSafe(address) || /^[/#]/.test(address),
    },
  }),
  script('superscript', 'sup', 'subscript'),
  script('subscript', 'sub', 'superscript'),
  TextStyle.extend({
    // Of a span without any of these nothing would be left but the span.
    parseHTML() {
      const [span] = this.parent!()! as TagParseRule[]
      return [{ ...span, tag: 'span:is([style*=color], [style*=font-family], [style*=font-size])' }]
    },
  }),
  Color,
  BackgroundColor,
  FontFamily,
  FontSize,
  LineHeight.configure({ types: ['paragraph', 'heading'] }),
  TextAlign.configure({ types: ['paragraph', 'heading'] }),
  // Pictures of older texts may hold their content themselves.
  Image.configure({ inline: true, allowBase64: true }),
  Video,
  Table.extend({
    renderHTML: ({ HTMLAttributes }) => ['table', HTMLAttributes, ['tbody', 0]],
    // After the last cell the tabulator leads out of the text, as it does elsewhere.
    addKeyboardShortcuts() {
      return { ...this.parent?.(), Tab: () => this.editor.commands.goToNextCell() }
    },
  }).configure({ View: null }),
  TableRow,
  TableHeader,
  TableCell,
  BroughtLooks,
]

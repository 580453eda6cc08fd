import DOMPurify from 'dompurify'

const allowed = {
  ALLOWED_TAGS: (
    'a abbr b blockquote br caption code col colgroup div em figcaption figure font h1 h2 h3 h4 h5 h6 hr i img ' +
    'li mark ol p pre s small span strike strong sub sup table tbody td tfoot th thead tr u ul video source'
  ).split(' '),
  ALLOWED_ATTR:
    'href src alt title width height colspan rowspan align color face size start controls poster type style class'.split(
      ' ',
    ),
  ALLOWED_URI_REGEXP: /^(?:https?:|mailto:|tel:|[/#?]|data:image\/(?:png|jpeg|gif|webp);)/i,
}

/** Markup that people wrote, with everything taken out that could act or reach beyond its place. */
export const clean = (html: string) => DOMPurify.sanitize(html, allowed)

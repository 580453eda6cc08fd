/**
 * A browser that translates a page puts elements of its own in the place of its texts. What changes would be written to
 * texts that nobody sees any more: they come back when they do, and are translated anew.
 */
export function keepTranslatedCurrent() {
  const instead = new WeakMap<Node, Element>()
  const changed = new MutationObserver(records => {
    for (const { target } of records) if (!target.isConnected) instead.get(target)?.replaceWith(target)
  })
  const replaced = new MutationObserver(records => {
    for (const { removedNodes, addedNodes, previousSibling, nextSibling } of records) {
      const translation = [...addedNodes, previousSibling, nextSibling].find(each => each?.nodeName === 'FONT')
      if (translation)
        for (const text of removedNodes)
          if (text.nodeType === Node.TEXT_NODE) {
            instead.set(text, translation as Element)
            changed.observe(text, { characterData: true })
          }
    }
  })
  replaced.observe(document.body, { childList: true, subtree: true })
}

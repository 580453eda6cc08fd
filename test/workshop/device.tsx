/*
 * Offers a button each for downloading, opening and copying the address of one file.
 */
import { copyText } from '../../client/core/device/clipboard.ts'
import { download } from '../../client/core/device/download.ts'
import { openInApp } from '../../client/core/device/index.ts'
import { useTask } from '../../client/core/work/tasks.ts'
import { Button } from '../../client/kit/Button.tsx'

/**
 * Has an escaped space and a query, so that a file name taken from it has both to deal with.
 */
const file = 'https://files.example/GRN/term%20plan.pdf?v=2'

export default function Device() {
  const copy = useTask(() => copyText(file), { done: 'Copied' })
  return (
    <>
      <Button onClick={() => download(file)}>Download</Button>
      <Button onClick={() => openInApp(file)}>Open</Button>
      <Button onClick={copy}>Copy</Button>
    </>
  )
}

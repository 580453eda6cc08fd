import { mayUpload, problemWith } from '../../contract/files.ts'
import { anyone, type Handlers, Refused, wrong } from '../core/access.ts'
import { expectFile } from '../core/files.ts'
import { attempt } from '../core/limits.ts'

export const methods: Handlers = {
  upload: anyone(({ asker, connection }, directive, { name, type, size }) => {
    if (!mayUpload(asker.roles, directive)) throw new Refused()
    const problem = problemWith({ name, type, size }, directive)
    if (problem) throw wrong(problem)
    if (asker.userId) attempt(`upload by ${asker.userId}`, 1000)
    else attempt(`upload from ${connection.address}`, 50)
    return expectFile(name, size)
  }),
}

import { mayUpload, problemWith } from '../../contract/files.ts'
import { anyone, type Handlers, Refused, wrong } from '../core/rights/access.ts'
import { attempt } from '../core/signIn/limits.ts'
import { expectFile } from '../core/wire/files.ts'

export const methods: Handlers = {
  upload: anyone(({ asker, connection }, directive, file) => {
    if (!mayUpload(asker.roles, directive)) throw new Refused()
    // Anybody can make an account. Until a school knows it, it may send what an applicant may.
    const hasSchool = !!(asker.role || asker.roles?.length)
    const problem = problemWith(file, directive) ?? (hasSchool ? undefined : problemWith(file, 'otherLoadAdm'))
    if (problem) throw wrong(problem)
    if (hasSchool) attempt(`upload by ${asker.userId}`, 1000)
    else attempt(`upload from ${connection.address}`, 50)
    return expectFile(file.name, file.size)
  }),
}

import { staff as staffRoles } from '../../contract/access.ts'
import { mayUpload, problemWith } from '../../contract/files.ts'
import { anyone, type Handlers, Refused, wrong } from '../core/rights/access.ts'
import { attempt, countSize } from '../core/signIn/limits.ts'
import { expectFile } from '../core/wire/files.ts'

/** How many files in a quarter of an hour, and how many bytes in a day. An office loads the photos of all its students. */
const most = {
  staff: { files: 20_000, bytes: 10_000_000_000 },
  family: { files: 100, bytes: 1_000_000_000 },
  /** All applicants at one network address. */
  visitors: { files: 500, bytes: 5_000_000_000 },
}

export const methods: Handlers = {
  upload: anyone(({ asker, connection, is }, directive, file) => {
    if (!mayUpload(asker.roles, directive)) throw new Refused()
    // Anybody can make an account. Until a school knows it, it may send what an applicant may.
    const hasSchool = !!(asker.role || asker.roles?.length)
    const problem = problemWith(file, directive) ?? (hasSchool ? undefined : problemWith(file, 'otherLoadAdm'))
    if (problem) throw wrong(problem)
    const { files, bytes } = most[is(staffRoles) ? 'staff' : hasSchool ? 'family' : 'visitors']
    const sender = hasSchool ? asker.userId : connection.address
    attempt(`upload by ${sender}`, files)
    countSize(`upload by ${sender}`, file.size, bytes)
    return expectFile(file.name, file.size)
  }),
}

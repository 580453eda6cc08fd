import { staff as staffRoles } from '../../contract/access.ts'
import { mayUpload, problemWith } from '../../contract/files.ts'
import { anyone, type Handlers, Refused, wrong } from '../core/rights/access.ts'
import { attempt, spend } from '../core/signIn/limits.ts'
import { expectFile } from '../core/wire/files.ts'

const megabyte = 1024 * 1024

export const methods: Handlers = {
  upload: anyone(({ asker, connection, is }, directive, file) => {
    if (!mayUpload(asker.roles, directive)) throw new Refused()
    // Anybody can make an account. Until a school knows it, it may send what an applicant may.
    const hasSchool = !!(asker.role || asker.roles?.length)
    const problem = problemWith(file, directive) ?? (hasSchool ? undefined : problemWith(file, 'otherLoadAdm'))
    if (problem) throw wrong(problem)
    if (!hasSchool) attempt(`upload from ${connection.address}`, 50)
    else {
      const isStaff = is(staffRoles)
      attempt(`upload by ${asker.userId}`, isStaff ? 1000 : 100)
      spend(`upload by ${asker.userId}`, file.size, (isStaff ? 10_000 : 1000) * megabyte)
    }
    return expectFile(file.name, file.size)
  }),
}

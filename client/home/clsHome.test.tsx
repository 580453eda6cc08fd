// @vitest-environment jsdom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test } from 'vitest'
import type { Classyear as ClassRecord } from '../../contract/setup/classyear.ts'
import { setState } from '../core/person/state.ts'
import { Classyear, SchoolOpt } from '../core/service/caches.ts'
import ClsHome from './clsHome.tsx'

const tiles = () => [...document.querySelectorAll('a')].map(link => link.getAttribute('href'))

const bus = ['/clsInfo', '/clsEvent', '/msglistcls/Clear', '/createmsgcls', '/clsTitbits']
const teachers = ['/mgroup', '/clsDashboard', '/clsLeaveApprovals', '/infirmClsList', '/onemain', '/pickupcls']

test.each<[string, string, Partial<ClassRecord>, string[], string[]]>([
  [
    'a bus route to its driver',
    'Teacher',
    { typeOfClass: 'BusRoute', busNo: 'V1' },
    [...bus, '/clsGPSshow', ...teachers],
    [],
  ],
  ['a bus route out of service', 'Parent', { typeOfClass: 'BusRoute', busNo: 'V1', status: false }, bus, []],
  [
    'a group to its teacher',
    'Teacher',
    { typeOfClass: 'Sport' },
    ['/clsAbsence', '/clsDiary'],
    ['/classReview', '/classMed'],
  ],
  ['a class to its teacher', 'Teacher', { typeOfClass: 'Main' }, ['/clsAbsence', '/classReview', '/classMed'], []],
  ['a class to a parent', 'Parent', { typeOfClass: 'Main' }, ['/clsGroupSmall'], [...teachers, '/clsAbsence']],
  [
    'a class without homework',
    'Parent',
    { typeOfClass: 'Main', optClsHomework: false },
    ['/clsDemo'],
    ['/clsGroupSmall'],
  ],
])('%s', (_, role, given, shown, hidden) => {
  const record = { _id: 'GRN-2026-X', schoolID: 'GRN', class1: 'X', status: true, ...given } as ClassRecord
  act(() => {
    Classyear.deliver([record], [])
    setState({ school: 'GRN', class: record._id, role, rolep: `${role} of X` })
    render(<ClsHome />, document.body)
  })
  const links = tiles()
  if (given.typeOfClass === 'BusRoute') expect(links).toEqual(shown)
  else expect(links).toEqual(expect.arrayContaining(shown))
  for (const each of hidden) expect(links).not.toContain(each)
})

test('who looks into a class without a part in it is not led to write there', () => {
  expect(tiles()).toContain('/createmsgcls')
  act(() => void setState({ rolep: undefined }))
  expect(tiles()).not.toContain('/createmsgcls')
})

test('a switch that the school’s record lacks hides its tile', () => {
  act(() => SchoolOpt.deliver([{ _id: 'GRN', schoolId: 'GRN', optClsMsg: true }], []))
  expect(tiles()).toContain('/msglistcls/Clear')
  expect(tiles()).not.toContain('/clsEvent')
})

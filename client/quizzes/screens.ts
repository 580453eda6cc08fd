/**
 * Holds as its keys the screen names that the routes of assessments and resources refer to.
 */
export interface Screens {
  clsQuizMainList: 'to come'
  clsQuizMain: 'to come'
  clsQuizMainListStd: 'to come'
  clsQuizMainStd: 'to come'
  schlQuizIndex: 'to come'
  schoolRes: 'to come'
  clsResource: 'to come'
  classResource: 'to come'
  resourcesStudent: 'to come'
  staffResource: 'to come'
  resource: 'to come'
}

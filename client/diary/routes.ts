import { admin, staff } from '../../contract/access.ts'
import { studentOfRecord } from '../core/navigation/addresses.ts'
import { fromPath, page, pair, panel, type Route } from '../core/navigation/route.ts'

const none = { sselone: undefined }

export const routes: Route[] = [
  pair('/stdDiary', { left: 'stdHome', screen: 'stdDiary', feature: 'studentDiary', otherwise: 'refused' }),
  pair('/stdDiaryMain', {
    left: 'schlHome',
    screen: 'stdDiary',
    feature: 'studentDiary',
    otherwise: 'refused',
    needs: 'student',
  }),
  pair('/clsDiary', { left: 'clsHome', screen: 'clsDiary', feature: 'classDiary', who: staff, otherwise: 'refused' }),
  page('/class9', { screen: 'clsDiaryReports', who: staff, otherwise: 'home', needs: 'class' }),

  pair('/classReview', { left: 'clsHome', screen: 'clsReviewList', feature: 'reviewing', who: staff }),
  pair('/classAward', { left: 'clsHome', screen: 'clsAwardList', feature: 'praising', who: staff }),
  pair('/stdReviews', { left: 'stdHome', screen: 'stdReviewNew', feature: 'reviews' }),
  pair('/stdShowreview/:_id', {
    left: 'stdReviews',
    screen: 'stdShowreview',
    feature: 'reviews',
    set: fromPath('sselone'),
    ownerOf: studentOfRecord,
  }),
  pair('/stdBadges', { left: 'stdHome', screen: 'stdBadges', feature: 'achievements', set: none }),
  pair('/stdAchievements', { left: 'stdHome', screen: 'stdAchievements', feature: 'achievements', set: none }),
  pair('/stdShowachievements/:_id', {
    left: 'stdAchievements',
    screen: 'stdShowachievements',
    feature: 'achievements',
    set: fromPath('sselone'),
    ownerOf: studentOfRecord,
  }),
  pair('/stdInternal', { left: 'stdHome', screen: 'stdInternal', feature: 'internalReviews', who: staff, set: none }),
  pair('/stdInternalOne/:_id', {
    left: 'stdInternal',
    screen: 'stdInternalOne',
    feature: 'internalReviews',
    who: staff,
    set: fromPath('sselone'),
    ownerOf: studentOfRecord,
  }),

  panel('/mrew', { screen: 'menuReward', who: admin }),
  panel('/schoolbadge', { screen: 'schoolBadge', who: admin, set: { ssele: undefined } }),
  panel('/schoolbadgeone', { screen: 'schoolBadgeDetail', who: admin }),
  panel('/badgeopt', { screen: 'badgeOpt', who: admin }),
  panel('/resetpoint', { screen: 'resetBdg', who: admin }),
  panel('/badgereport', { screen: 'badgeRep', who: admin }),
]

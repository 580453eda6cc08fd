/*
 * Maps the addresses of the diary, its notes and the reward pages to screens by name. A `pair`
 * names a second screen for the left side, a `page` has one screen alone. The other settings say
 * who may come, which feature must be on and where a refused visitor ends up.
 */
import { admin, staff } from '../../contract/access.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * Lists and notes chain through `left`: the review list has its own address, and at /stdShowreview
 * it becomes the left side of the open note. The `:record` part is what a screen such as
 * stdInternalOne reads as `state.record`. The internal reviews ask for staff on both addresses,
 * since the single year can be opened without passing the list. The badge detail names
 * /schoolbadge as the place where its badge is chosen.
 */
export const routes: Route[] = [
  pair('/stdDiary', { left: 'stdHome', screen: 'stdDiary', feature: 'studentDiary', otherwise: 'refused' }),
  pair('/stdDiaryMain', {
    about: 'student',
    left: 'schlHome',
    screen: 'stdDiary',
    feature: 'studentDiary',
    otherwise: 'refused',
  }),
  pair('/clsDiary', { left: 'clsHome', screen: 'clsDiary', feature: 'classDiary', who: staff, otherwise: 'refused' }),
  page('/class9', { about: 'class', screen: 'clsDiaryReports', who: staff, otherwise: 'home' }),

  pair('/classReview', { left: 'clsHome', screen: 'clsReviewList', feature: 'reviewing', who: staff }),
  pair('/classAward', { left: 'clsHome', screen: 'clsAwardList', feature: 'praising', who: staff }),
  pair('/stdReviews', { left: 'stdHome', screen: 'stdReviewNew', feature: 'reviews' }),
  pair('/stdShowreview/:record', { about: 'student', left: 'stdReviews', screen: 'stdShowreview', feature: 'reviews' }),
  pair('/stdBadges', { left: 'stdHome', screen: 'stdBadges', feature: 'achievements' }),
  pair('/stdAchievements', { left: 'stdHome', screen: 'stdAchievements', feature: 'achievements' }),
  pair('/stdShowachievements/:record', {
    about: 'student',
    left: 'stdAchievements',
    screen: 'stdShowachievements',
    feature: 'achievements',
  }),
  pair('/stdInternal', { left: 'stdHome', screen: 'stdInternal', feature: 'internalReviews', who: staff }),
  pair('/stdInternalOne/:record', {
    about: 'student',
    left: 'stdInternal',
    screen: 'stdInternalOne',
    feature: 'internalReviews',
    who: staff,
  }),

  page('/mrew', { screen: 'menuReward', who: admin }),
  page('/schoolbadge', { screen: 'schoolBadge', who: admin }),
  page('/schoolbadgeone', { screen: 'schoolBadgeDetail', who: admin, chosenIn: '/schoolbadge' }),
  page('/badgeopt', { screen: 'badgeOpt', who: admin }),
  page('/resetpoint', { screen: 'resetBdg', who: admin }),
  page('/badgereport', { screen: 'badgeRep', who: admin }),
]

import { App } from '@capacitor/app'
import { SplashScreen } from '@capacitor/splash-screen'
import { linkTo } from '../navigation/addresses.ts'
import { back, go } from '../navigation/router.ts'
import { closeTop } from '../navigation/wayBack.ts'
import { usrRole } from '../person/session.ts'
import { config } from '../service/config.ts'
import { leaveApp } from './index.ts'
import { startPush } from './push.ts'
import { schoolCodeFromAppId } from './schoolCode.ts'

/** What the phone shell needs once the application has drawn its first screen. */
export async function startPhone() {
  void SplashScreen.hide()
  await App.addListener('backButton', goBack)
  const school = schoolCodeFromAppId((await App.getInfo()).id)
  // Whoever is signed in already has a school.
  if (school && !usrRole.value) {
    go(linkTo('/', { school }))
  }
  if (config.pushSenderId) await startPush()
}

/** The phone's back button closes what lies on top, then goes back, and from the start leaves the application. */
function goBack({ canGoBack }: { canGoBack: boolean }) {
  if (closeTop()) return
  if (!canGoBack || location.pathname === '/') void leaveApp()
  else back()
}

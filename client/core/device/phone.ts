import { App } from '@capacitor/app'
import { SplashScreen } from '@capacitor/splash-screen'
import { config } from '../config.ts'
import { back, go } from '../router.ts'
import { usrRole } from '../session.ts'
import { slidePanel } from '../slidePanel.ts'
import { setState } from '../state.ts'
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
    setState({ sklweb: school, school })
    go('/')
  }
  if (config.pushSenderId) await startPush()
}

/** The phone's back button closes what lies on top, then goes back, and from the start leaves the application. */
function goBack({ canGoBack }: { canGoBack: boolean }) {
  const dialog = [...document.querySelectorAll('dialog[open]')].at(-1)
  const menu = document.querySelector<HTMLElement>('[popover=auto]:popover-open')
  const picture = document.querySelector<HTMLElement>('.pswp__button--close')
  if (picture) picture.click()
  else if (dialog) dialog.dispatchEvent(new Event('cancel', { cancelable: true }))
  else if (menu) menu.hidePopover()
  else if (slidePanel.inView.value) slidePanel.closePanel()
  else if (!canGoBack || location.pathname === '/') void leaveApp()
  else back()
}

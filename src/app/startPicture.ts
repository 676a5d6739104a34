import { holdInert } from '@/core/inert'
import { t } from '@/core/messages/catalog'
import { splashVisible } from '@/core/splash'
import { visitStorage } from '@/core/storage/phoneStorage'

const STAYS = 3000
const FADES = 300

const picture = () => document.getElementById('start-picture')
let letGo = () => {}

/** Where `index.html` shows its start picture, the app stands below it, out of reach, for its first moments. */
export function followStartPicture(): void {
  const shown = picture()
  if (!shown) return
  visitStorage.write('tarvo-splash-shown', '1')
  shown.ariaLabel = t('ui.splash.label')
  shown.insertAdjacentHTML('beforeend', '<span class="sr-only"></span>')
  shown.lastElementChild?.append(shown.ariaLabel)
  splashVisible.value = true
  letGo = holdInert()
  setTimeout(() => {
    shown.classList.add('is-leaving')
    uncover()
  }, STAYS)
  setTimeout(removeStartPicture, STAYS + FADES)
}

/** At once, for a start that failed and has to say so. */
export function removeStartPicture(): void {
  picture()?.remove()
  uncover()
}

function uncover(): void {
  splashVisible.value = false
  letGo()
}

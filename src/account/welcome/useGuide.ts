/*
 * Keeps the slide, the trail of slides seen and the direction of the last turn. Setup reads them
 * from the address and the history state, and move writes both back after each change. Going to a
 * slide and going back both pass through move, which refuses places that do not exist.
 */
import { computed, ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { readRedirect } from '@/account/shared/readRedirect'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { markOnboardingSeen } from '@/core/stores/recentAccounts'
import { useUserStore } from '@/core/stores/user'
import { isSlide, placeBefore, readSlide, readTrail, type GuidePlace, type Motion } from './guide'

/** The place in the guide lives in the page's history entry, so that coming back from sign-in finds it again. */
export function useGuide() {
  const route = useRoute()
  const router = useRouter()
  const user = useUserStore()
  const writeQuery = usePageQuery()

  const redirect = readRedirect(route.query.redirect)
  const place = ref<GuidePlace>({
    slide: readSlide(route.query.slide),
    trail: readTrail(history.state?.guideTrail),
  })
  const motion = ref<Motion>()

  function move(next: GuidePlace): void {
    const { slide } = place.value
    // Going back from slide 1 asks for slide 0 and ends here, with place, motion and address
    // untouched.
    if (!isSlide(next.slide) || next.slide === slide) return
    motion.value = next.slide > slide ? 'forward' : 'back'
    place.value = next
    // The first slide is the default and needs no parameter.
    const slideInAddress = next.slide === 1 ? undefined : String(next.slide)
    void writeQuery((query) => ({ ...query, slide: slideInAddress }), { guideTrail: [...next.trail] })
  }

  function finish(): void {
    markOnboardingSeen()
    // A signed-in merchant leaves the guide for good, while a visitor can come back to it from the
    // sign-in page.
    if (user.token) void router.replace(redirect || '/')
    else void router.push({ path: '/login', query: redirect ? { redirect } : {} })
  }

  return {
    slide: computed(() => place.value.slide),
    motion,
    // The slide being left joins the trail; if move refuses, the longer trail is dropped with it.
    goTo: (slide: number) => move({ slide, trail: [...place.value.trail, place.value.slide] }),
    goBack: () => move(placeBefore(place.value)),
    finish,
  }
}

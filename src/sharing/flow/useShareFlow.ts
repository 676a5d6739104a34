import { computed, onScopeDispose, reactive, readonly } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { copyText } from '@/core/platform/clipboard'
import { saveFileLocally } from '../files/saveFileLocally'
import { detectSharePath } from '../paths'
import type { SharePlatform } from '../platforms'
import type { ShareTarget } from '../target'
import { browserShare } from './browserShare'
import { nativeShare } from './nativeShare'
import { offerOf } from './offer'
import { emptyShare, type ShareMessage, type ShareState } from './state'
import { usePreparation } from './usePreparation'
import { blockerOf, notesOf, statusOf } from './words'

interface ShareFlowOptions {
  /** A share ended well, and this is what to tell the merchant. */
  done: (message: ShareMessage) => void
}

export type ShareFlow = ReturnType<typeof useShareFlow>

/** What happens between the opening of a share sheet and its end. */
export function useShareFlow({ done }: ShareFlowOptions) {
  const state = reactive<ShareState>(emptyShare())
  const offer = computed(() => offerOf(state))
  const preparation = usePreparation(state, offer)

  // Whoever enters the other pane or closes the sheet has left what went on before.
  const beginStay = latestWins()
  let isHere = beginStay()
  const here = () => isHere
  const enter = () => void (isHere = beginStay())

  const native = nativeShare({ state, here, finish: done })
  const browser = browserShare({ state, opening: preparation.isOpen, here, finish: done })

  function start(target: ShareTarget): void {
    stop()
    enter()
    Object.assign(state, emptyShare(detectSharePath()), { target })
    if (state.path === 'native') native.start()
    preparation.load()
  }

  /**
   * Ends everything that runs. What the sheet shows stays until `clear`, as it is still in sight while it slides away;
   * its tiles then do nothing more.
   */
  function stop(): void {
    beginStay()
    preparation.end()
    native.stop()
  }
  onScopeDispose(stop)

  /** Lets go of the fetched files too. */
  function clear(): void {
    Object.assign(state, emptyShare(state.path))
  }

  function choosePlatform(platform: SharePlatform): void {
    const { isFree, pictureTargets, platformsEnabled, pictureItem, handoffItem, pictureSlot } = offer.value
    if (!isHere() || !isFree) return
    const isPicture = state.pane === 'picture'
    const item = isPicture ? pictureItem : handoffItem
    if (!item || !(isPicture ? pictureTargets : platformsEnabled)) return
    state.notice = null
    if (state.path === 'native') {
      void native.handOff(platform, item)
      return
    }
    const file = (isPicture ? pictureSlot : state.mainFile)?.file
    if (file) browser.handOff(platform, file, item.kind, () => choosePlatform(platform))
  }

  function openPicture(): void {
    const { showPicture, pictureEnabled } = offer.value
    if (!isHere() || state.pane === 'picture' || !showPicture || !pictureEnabled) return
    enter()
    Object.assign(state, {
      pane: 'picture',
      notice: null,
      shareHint: null,
      manualLink: '',
      pictureDownloaded: false,
      picturePhase: 'idle',
    })
    keepPicture()
  }

  function keepPicture(): void {
    const { pictureItem, pictureSlot } = offer.value
    const file = pictureSlot?.file
    if (!pictureItem) {
      state.picturePhase = 'none'
    } else if (state.path === 'native') {
      void native.saveToAlbum(pictureItem)
    } else if (file && state.path === 'ios') {
      void browser.sharePicture(file)
    } else if (file) {
      saveFileLocally(file)
      Object.assign(state, { pictureDownloaded: true, picturePhase: 'downloaded' })
    }
  }

  /** Once more, after the merchant closed the system's sheet or stopped the saving. */
  function reopenPictureShare(): void {
    const isStopped = state.pane === 'picture' && state.picturePhase === 'aborted'
    if (isStopped && isHere() && offer.value.isFree) keepPicture()
  }

  function backToMain(): void {
    if (!isHere() || state.pane !== 'picture') return
    enter()
    native.cancel()
    if (state.verify === 'checking') state.verify = 'idle'
    Object.assign(state, {
      busy: null,
      pane: 'main',
      picturePhase: 'idle',
      pictureDownloaded: false,
      notice: null,
      shareHint: null,
    })
  }

  /** True when the link is on the clipboard. */
  async function copyLink(): Promise<boolean> {
    const { link } = offer.value
    if (!link || !isHere()) return false
    const isOpen = preparation.isOpen()
    Object.assign(state, { notice: null, manualLink: '' })
    const isCopied = await copyText(link)
    if (!isOpen()) return false
    if (isCopied) done({ key: 'share.linkCopied' })
    else state.manualLink = link
    return isCopied
  }

  return {
    state: readonly(state),
    offer,
    blocker: computed(() => blockerOf(state, offer.value)),
    notes: computed(() => notesOf(state, offer.value)),
    status: computed(() => statusOf(state, offer.value)),
    start,
    stop,
    clear,
    retryAll: preparation.retryAll,
    choosePlatform,
    openPicture,
    reopenPictureShare,
    backToMain,
    cancelBusy: native.cancel,
    copyLink,
  }
}

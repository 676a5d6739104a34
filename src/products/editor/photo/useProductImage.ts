import { computed, ref, shallowRef } from 'vue'
import { showToast } from 'vant'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { sendOnce } from '@/core/async/sendOnce'
import { clientErrorText } from '@/core/http/clientErrorText'
import { errorCode, isAIConsentRequiredError, isBillingBlockError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import { useUserStore } from '@/core/stores/user'
import { getGenerationTask } from '@/generation/api'
import { createProductImageTask, getProduct, isProductNotFound } from '../../api'
import { productMediaList, type ProductMediaItem } from '../../productRecord'
import type { EditorVisit } from '../editorVisit'
import { PRODUCT_MEDIA_MAX } from '../media/mediaFiles'
import { imageJobOf, photoRequestOf, resultImage, type PhotoRequest, type ProductImageJob } from './imageJob'

const PAUSE = 2500
const SLOW_PAUSE = 15_000
const SLOW_AFTER = 600_000
/** From then on nobody expects the last photo any more, and another one may be paid for. */
const GIVEN_UP_AFTER = 24 * 3600_000

/** The AI makes a photo of the saved product. It goes on without the page, and is found on the next visit. */
export function useProductImage({ record, error, isHere, markMissing }: EditorVisit) {
  const { form, savedId } = record
  const user = useUserStore()
  const isAdmin = computed(() => user.isAdmin)
  /** Chosen by an administrator; empty for the service's own choice. */
  const genModel = ref('')

  const keptJob = () => imageJobOf(user.userInfo?.id, savedId.value)
  const job = shallowRef<ProductImageJob | null>(savedId.value ? keptJob().read() : null)
  const starting = ref(false)
  const isOlderThan = (age: number) => job.value !== null && Date.now() - job.value.started > age
  /** The merchant has gone back to work, and the photo comes whenever it comes. */
  const isLate = ref(isOlderThan(SLOW_AFTER))
  /** Nothing can be edited meanwhile: the finished photo brings the product as it is stored. */
  const generating = computed(() => starting.value || (job.value !== null && !isLate.value))
  /** The photo may still come, and another one would be paid for, too. */
  const isAwaited = () => job.value !== null && !isOlderThan(GIVEN_UP_AFTER)

  const unanswered = savedId.value ? photoRequestOf(user.userInfo?.id, savedId.value).read() : null
  // Whether an older one was heard is no longer of interest, until the merchant wants a photo again.
  if (!job.value && Date.now() < (unanswered?.certainFrom ?? 0)) error.value = t('prod.aiUnconfirmed')

  const check = pollWhileSeen(
    async (isCurrent, isReturn) => {
      if (!job.value) return
      if (!isLate.value && isOlderThan(SLOW_AFTER)) {
        isLate.value = true
        error.value = t('prod.aiUnconfirmed')
      }
      const task = await getGenerationTask(job.value.taskId, { silent: true }).catch((failure) => {
        // A task that nobody knows any more never ends.
        if (isCurrent() && errorCode(failure) === 404) end('prod.aiUnconfirmed')
        throw failure
      })
      if (!isCurrent()) return
      if (task.data.status === 'failed') end('productPage.aiGenFailed')
      else if (task.data.status === 'done') await finish(resultImage(task.data.resultData), isCurrent)
      else if (isLate.value && isReturn && !error.value) showToast(t('prod.aiUnconfirmed'))
    },
    () => (isLate.value ? SLOW_PAUSE : PAUSE),
    () => job.value !== null,
  )

  async function finish(url: string, isCurrent: () => boolean): Promise<void> {
    const { data: product } = await getProduct(savedId.value, { silent: true }).catch((failure) => {
      if (isCurrent() && isProductNotFound(failure)) markMissing()
      throw failure
    })
    if (!isCurrent() || product.id !== savedId.value || product.storeId !== form.value.storeId) return
    if (!isLate.value && !record.isChanged.value) record.apply(product)
    const { media } = form.value
    const isIn = ({ url: known }: ProductMediaItem) => known === url
    const isFull = media.length >= PRODUCT_MEDIA_MAX && !media.some(isIn)
    end(!url ? 'prod.aiUnconfirmed' : isFull ? 'prod.mediaFull' : '')
    if (!url || isFull) return
    if (!media.some(isIn)) record.addPhoto(url, product)
    showToast(t(productMediaList(product).some(isIn) ? 'productPage.aiGenSaved' : 'productPage.aiGenDone'))
  }

  /** The photo is no longer waited for, now or later. Whoever is at work again is not led away from it. */
  function end(problem = ''): void {
    keptJob().remove()
    job.value = null
    error.value = problem && !isLate.value ? t(problem) : ''
    if (problem && isLate.value) showToast(t(problem))
    isLate.value = false
  }

  async function start(): Promise<void> {
    if (!savedId.value || starting.value || isAwaited()) return
    if (form.value.media.length >= PRODUCT_MEDIA_MAX) {
      error.value = t('prod.mediaFull')
      return
    }
    starting.value = true
    const kept = keptJob()
    const photo = {
      requestId: newRequestId(),
      name: form.value.name.trim(),
      description: form.value.description,
      productId: savedId.value,
      ...(isAdmin.value && { model: genModel.value }),
    }
    const order = sendOnce<PhotoRequest, number>({
      record: photoRequestOf(user.userInfo?.id, savedId.value),
      send: async (kept) => (await createProductImageTask(kept.photo)).data.taskId,
    })
    const earlier = order.open.value?.photo
    const isOther = earlier && (earlier.name !== photo.name || earlier.description !== photo.description)
    // Once it can no longer be on its way, a product that is called otherwise gets a photo of its own.
    if (isOther && !order.mayBeLate()) order.settle()
    const outcome = await order.submit({ photo })
    starting.value = false
    if (outcome.kind === 'done') {
      const begun = { taskId: outcome.answer, started: Date.now() }
      kept.write(begun)
      if (!isHere()) return
      job.value = begun
      isLate.value = false
      void check()
    } else {
      // Those open a dialog of their own.
      const isExplained = isBillingBlockError(outcome.error) || isAIConsentRequiredError(outcome.error)
      error.value = isExplained ? '' : clientErrorText(outcome.error, t('prod.aiUnconfirmed'))
    }
  }

  return { isAdmin, genModel, starting, generating, isAwaited, start, end }
}

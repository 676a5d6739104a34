import { Hono } from 'hono'
import { authRoutes, openAuthRoutes } from './account/auth'
import { consentRoutes } from './account/consents'
import { deletionRoutes } from './account/deletion'
import { openRecoveryRoutes } from './account/recovery'
import { openRegistrationRoutes } from './account/registration'
import { securityRoutes } from './account/security'
import { signedIn } from './account/sessions'
import { openSocialRoutes } from './account/social'
import { adRoutes } from './ads/ads'
import { characterRoutes } from './ads/characters'
import { generationRoutes } from './ads/generation'
import { libraryRoutes } from './ads/library'
import { playableMediaRoutes } from './ads/playableMedia'
import { dueProductPhotos, productPhotoRoutes } from './ads/productPhotos'
import { sharingRoutes } from './ads/sharing'
import { billingRoutes } from './billing/billing'
import { orderRoutes } from './billing/orders'
import { usageRoutes } from './billing/usage'
import { conversationRoutes } from './conversations/conversations'
import { understandingRoutes } from './conversations/understanding'
import { controlRoutes } from './control/control'
import { switchedAnswers } from './control/switches'
import { answer, messageIn, Refusal, refuse, type ServiceEnv } from './core/answers'
import { knownHeaders } from './core/headers'
import { MAIN_WORLD, type Worlds } from './core/world'
import { createWorlds } from './core/worlds'
import { appUpdateRoutes } from './displays/appUpdates'
import { bindingRoutes } from './displays/binding'
import { displayRoutes } from './displays/displays'
import { settingsLockRoutes } from './displays/settingsLocks'
import { taskRecordRoutes } from './displays/taskRecords'
import { unbindingRoutes } from './displays/unbinding'
import { mediaRoutes, openMediaRoutes, uploadRoutes, wholeUpload } from './media/media'
import { noticeRoutes } from './notices/notices'
import { dueApprovals } from './publishing/approvals'
import { batchRoutes } from './publishing/batches'
import { changeRoutes } from './publishing/changes'
import { insertionRoutes } from './publishing/insertion'
import { taskActionRoutes } from './publishing/taskActions'
import { taskDetailRoutes } from './publishing/taskDetail'
import { taskPlanRoutes } from './publishing/taskPlan'
import { taskRoutes } from './publishing/tasks'
import { undoRoutes } from './publishing/undo'
import { reviewRoutes } from './reviews/reviews'
import { categoryRoutes } from './shop/categories'
import { productRoutes } from './shop/products'
import { scheduleOverviewRoutes } from './shop/scheduleOverview'
import { storeRoutes } from './shop/stores'
import { openAppInfoRoutes } from './support/appInfo'
import { feedbackRoutes } from './support/feedback'
import { backdropRoutes } from './templates/backdrops'
import { copyAssistRoutes } from './templates/copyAssist'
import { templateFavoriteRoutes } from './templates/favorites'
import { templateRoutes } from './templates/templates'

export function createService(worlds: Worlds = createWorlds()): Hono<ServiceEnv> {
  const service = new Hono<ServiceEnv>()

  service.use(async (c, next) => {
    const id = c.req.header('x-world') ?? MAIN_WORLD
    const isValid = /^[\w-]{1,80}$/.test(id)
    c.set('world', worlds.get(isValid ? id : MAIN_WORLD))
    if (!isValid) refuse(400, 'invalidRequest')
    await next()
    worlds.keep(c.get('world'))
  })
  service.onError((error, c) => {
    if (error instanceof Refusal) {
      return answer(c, error.code, messageIn(c, error.text), error.details, error.status)
    }
    console.error(error)
    return answer(c, 500, messageIn(c, 'serviceFailed'), null, 500)
  })
  service.notFound((c) => answer(c, 404, messageIn(c, 'notFound'), null, 404))

  const api = new Hono<ServiceEnv>()
  api.use('/upload/*', wholeUpload)
  api.use(switchedAnswers)
  api.use(knownHeaders)
  api.use(dueApprovals)
  api.use(dueProductPhotos)
  openAuthRoutes(api)
  openRegistrationRoutes(api)
  openRecoveryRoutes(api)
  openSocialRoutes(api)
  openMediaRoutes(api)
  openAppInfoRoutes(api)
  // From here on, calls need a signed-in merchant.
  api.use(signedIn)
  authRoutes(api)
  securityRoutes(api)
  deletionRoutes(api)
  consentRoutes(api)
  storeRoutes(api)
  productRoutes(api)
  categoryRoutes(api)
  scheduleOverviewRoutes(api)
  bindingRoutes(api)
  displayRoutes(api)
  settingsLockRoutes(api)
  appUpdateRoutes(api)
  taskRecordRoutes(api)
  unbindingRoutes(api)
  productPhotoRoutes(api)
  generationRoutes(api)
  adRoutes(api)
  libraryRoutes(api)
  playableMediaRoutes(api)
  sharingRoutes(api)
  characterRoutes(api)
  conversationRoutes(api)
  understandingRoutes(api)
  taskDetailRoutes(api)
  taskActionRoutes(api)
  taskPlanRoutes(api)
  taskRoutes(api)
  batchRoutes(api)
  insertionRoutes(api)
  changeRoutes(api)
  undoRoutes(api)
  reviewRoutes(api)
  feedbackRoutes(api)
  noticeRoutes(api)
  billingRoutes(api)
  orderRoutes(api)
  usageRoutes(api)
  templateRoutes(api)
  templateFavoriteRoutes(api)
  backdropRoutes(api)
  copyAssistRoutes(api)
  uploadRoutes(api)

  controlRoutes(service, worlds)
  mediaRoutes(service, worlds)
  service.route('/api/v1', api)
  return service
}

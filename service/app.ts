import { Hono } from 'hono'
import { adRoutes } from './ads'
import { answer, messageIn, Refusal, refuse, type ServiceEnv } from './answers'
import { openAppInfoRoutes } from './appInfo'
import { authRoutes, openAuthRoutes } from './auth'
import { bindingRoutes } from './binding'
import { characterRoutes } from './characters'
import { consentRoutes } from './consents'
import { controlRoutes } from './control'
import { deletionRoutes } from './deletion'
import { displayRoutes } from './displays'
import { feedbackRoutes } from './feedback'
import { generationRoutes } from './generation'
import { mediaRoutes, openMediaRoutes, uploadRoutes } from './media'
import { openRecoveryRoutes } from './recovery'
import { openRegistrationRoutes } from './registration'
import { securityRoutes } from './security'
import { signedIn } from './sessions'
import { openSocialRoutes } from './social'
import { storeRoutes } from './stores'
import { switchedAnswers } from './switches'
import { MAIN_WORLD, type Worlds } from './world'
import { createWorlds } from './worlds'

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
  api.use(switchedAnswers)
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
  bindingRoutes(api)
  displayRoutes(api)
  generationRoutes(api)
  adRoutes(api)
  characterRoutes(api)
  feedbackRoutes(api)
  uploadRoutes(api)

  controlRoutes(service, worlds)
  mediaRoutes(service, worlds)
  service.route('/api/v1', api)
  return service
}

import type { Hono } from 'hono'
import { BILLING_BLOCK_REASONS } from '../../src/core/http/errors'
import { refuseWithoutConsent } from '../account/consents'
import { costOf, planProblem, type Cost } from '../billing/credits'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { Fields, fieldsOf, readBody } from '../core/body'
import type { Check } from '../core/checks'
import { own } from '../core/owner'
import { nextId, now, type World } from '../core/world'
import { addMedium } from '../media/media'
import { filmOf } from '../media/mediaBytes'
import { filmOfTemplate } from '../templates/samples'
import { figureOf, postersOf, readGenerationBrief, readTemplateBrief, type Brief } from './briefs'
import { fillTemplate } from './filledTemplate'
import { ownAd } from './kept'
import { refuseWithdrawnBackdrop } from '../templates/backdrops'
import { refuseOutdated, shownProducts } from './productPrices'
import { generationOf, generationsOf } from './progress'
import type { Ad, Generation } from './records'
import { layoutRequests, pictureRequests } from './requestChecks'

/** A brief that names one of the service's refusals gets it, so that each can be tried by hand. */
const provokedBy = (c: Call, words: string) => (reason: string) =>
  words.includes(reason) || c.get('world').features.refuseGeneration === reason

export function refuseGeneration(c: Call, words: string, cost: Cost): void {
  const isProvoked = provokedBy(c, words)
  refuseWithoutConsent(c, isProvoked('ai_consent_required'))
  const planReason = BILLING_BLOCK_REASONS.find(isProvoked) ?? planProblem(c, cost)
  if (planReason) refuse(403, 'planRefused', { reason: planReason })
}

function draw(
  world: World,
  ad: Ad,
  request: Fields,
  brief: Brief,
  id: number,
): Pick<Generation, 'images' | 'videos'> {
  if (ad.adType === 'character') {
    const figure = figureOf(brief.words, id)
    return { images: [addMedium(world, 'png', { kind: 'character', figure })], videos: [] }
  }
  const posters = postersOf(brief, ad, id)
  const templateKey = request.words('templateKey') || ad.templateKey
  if (request.raw('outputType') !== 'video') {
    const language = fieldsOf(ad.contentData).record('creation').words('language')
    const filled = fillTemplate(templateKey, brief, ad.aspectRatio, language)
    if (filled) return { images: [addMedium(world, 'png', filled)], videos: [] }
    const photo = brief.photo.split('/').at(-1)
    const images = posters.map((poster) =>
      addMedium(world, 'png', { kind: 'poster', poster, photo: photo || undefined }),
    )
    return { images, videos: [] }
  }
  const [{ width, height, picture } = { width: 0, height: 1, picture: 'shop' as const }] = posters
  const shape = width > height ? 'landscape' : 'portrait'
  const url = addMedium(world, 'mp4', {
    kind: 'film',
    picture: filmOfTemplate(templateKey) ?? filmOf(picture),
    shape,
  })
  return { images: [], videos: [{ url, duration: 5 }] }
}

function costOfBrief(ad: Ad, request: Fields, brief: Brief): Cost {
  const isVideo = request.raw('outputType') === 'video'
  const isCharacter = ad.adType === 'character'
  return costOf({
    images: isVideo ? 0 : isCharacter ? 1 : postersOf(brief, ad, 0).length,
    videoSeconds: isVideo ? Number(request.raw('videoDuration')) : 0,
    isFullHD: request.raw('videoResolution') === '1080p',
  })
}

function start(c: Call, ad: Ad, request: Fields, brief: Brief) {
  const world = c.get('world')
  const { generations } = world.state
  const requestId = request.words('requestId')
  const known = generations.find(
    (one) => one.adId === ad.id && requestId !== '' && one.requestId === requestId,
  )
  if (known) return done(c, generationOf(world, known))

  const words = [...brief.lines, brief.words, ...brief.later, brief.wishes].join('\n')
  const cost = costOfBrief(ad, request, brief)
  refuseGeneration(c, words, cost)
  refuseOutdated(c, shownProducts(ad, request), provokedBy(c, words))
  refuseWithdrawnBackdrop(c, request.raw('backdrop'))
  const id = nextId(world)
  const generation: Generation = {
    id,
    accountId: ad.accountId,
    adId: ad.id,
    requestId,
    conversationId: request.words('conversationId'),
    messageId: request.words('messageId'),
    startedAt: now(world),
    cost,
    failure: /fail: ?(.+)/.exec(words)?.[1] ?? '',
    ...draw(world, ad, request, brief, id),
    visualBrief: [...brief.lines, ...brief.items.map(({ name }) => name)].join(' · '),
  }
  generations.unshift(generation)
  return done(c, generationOf(world, generation))
}

export function generationRoutes(api: Hono<ServiceEnv>): void {
  async function readRequest(c: Call, requests: ReadonlyMap<string, Check>) {
    const request = await readBody(c)
    const ad = ownAd(c)
    request.as(requests.get(ad.adType) ?? (() => 'adType'))
    return { ad, request }
  }

  api.post('/ads/:id/generate', async (c) => {
    const { ad, request } = await readRequest(c, pictureRequests)
    return start(c, ad, request, readGenerationBrief(ad, request))
  })

  api.post('/ads/:id/template-generate', async (c) => {
    const { ad, request } = await readRequest(c, layoutRequests)
    return start(c, ad, request, readTemplateBrief(ad, request.words('overridePrompt')))
  })

  api.get('/ads/tasks/:id', (c) => {
    const world = c.get('world')
    return done(c, generationOf(world, own(c, world.state.generations, c.req.param('id'))))
  })

  api.get('/ads/:id/active-generation', (c) => {
    const world = c.get('world')
    const [generation] = generationsOf(world, ownAd(c).id)
    return done(c, generation ? generationOf(world, generation) : null)
  })
}

import type { Hono } from 'hono'
import type { ConversationSave, ConversationSummary } from '@/chat/conversation/conversation'
import type { ConversationJob } from '@/chat/conversation/conversationJob'
import { generationOf } from '../ads/progress'
import type { Generation } from '../ads/records'
import { adOf, generatedMedia } from '../ads/work'
import { done, donePage, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { text } from '../core/checks'
import { mine } from '../core/owner'
import { idText, readQuery } from '../core/query'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { conversationSave } from './conversationChecks'
import type { Conversation } from './records'

/** A generation with the ad that it was made for. */
function found(world: World, generation: Generation) {
  const { id, status, stage = '', errorMsg = '' } = generationOf(world, generation)
  const { adId } = generation
  const ad = world.state.ads.find((one) => one.id === adId)
  const media = status === 'done' ? generatedMedia(generation) : []
  return { task: { id, status, stage, errorMsg }, adId, adName: ad?.name ?? '', media }
}

function jobOf(world: World, generation: Generation) {
  const { task, ...made } = found(world, generation)
  const { requestId, messageId = '', conversationId = '' } = generation
  const times = { createdAt: isoTime(generation.startedAt), updatedAt: isoTime(generation.startedAt) }
  return { ...task, ...made, requestId, messageId, conversationId, ...times } as ConversationJob
}

/** The newest first. */
const jobsOf = (c: Call, id: string) =>
  mine(c, c.get('world').state.generations)
    .filter(({ conversationId }) => conversationId === id)
    .map((generation) => jobOf(c.get('world'), generation))

function statusOf([newest]: readonly ConversationJob[]): ConversationSummary['status'] {
  if (!newest) return 'draft'
  if (newest.status === 'done') return 'generated'
  return newest.status === 'failed' ? 'failed' : 'generating'
}

function summaryOf(c: Call, { id, title, createdAt, updatedAt }: Conversation) {
  const world = c.get('world')
  const jobs = jobsOf(c, id)
  const adIds = [...new Set(jobs.map(({ adId }) => adId))]
  const covers = world.state.ads.filter((ad) => adIds.includes(ad.id)).map((ad) => adOf(world, ad).coverUrl)
  return {
    conversationId: id,
    title,
    status: statusOf(jobs),
    taskCount: jobs.length,
    adIds,
    coverUrl: covers.find(Boolean) ?? '',
    createdAt: isoTime(createdAt),
    updatedAt: isoTime(updatedAt),
  }
}

const ownConversation = (c: Call) =>
  mine(c, c.get('world').state.conversations).find(({ id }) => id === c.req.param('id'))

export function conversationRoutes(api: Hono<ServiceEnv>): void {
  api.get('/creator/conversations', (c) => {
    const { storeId } = readQuery<{ storeId?: string }>(c, {}, { storeId: idText })
    const listed = mine(c, c.get('world').state.conversations)
      .filter((one) => !storeId || !one.storeId || one.storeId === Number(storeId))
      .sort((a, b) => b.updatedAt - a.updatedAt)
    return donePage(c, listed, (one) => summaryOf(c, one))
  })

  api.get('/creator/conversations/:id', (c) => {
    const { id, revision, snapshot, updatedAt } =
      ownConversation(c) ?? refuse(404, 'notFound', { reason: 'not_found' })
    return done(c, { revision, snapshot, jobs: jobsOf(c, id), updatedAt: isoTime(updatedAt) })
  })

  api.put('/creator/conversations/:id', async (c) => {
    const world = c.get('world')
    const id = c.req.param('id')
    const { expectedRevision, ...saved } = (await readBody(c)).as<ConversationSave>(conversationSave)
    if (saved.snapshot.conversationId !== id)
      refuse(400, 'invalidRequest', { field: 'snapshot.conversationId' })
    const kept = ownConversation(c)
    const { revision = 0, syncWriter = '' } = kept ?? {}
    if (expectedRevision !== revision) {
      refuse(409, 'conversationChanged', { reason: 'conversation_conflict', revision, syncWriter })
    }
    const next = { ...saved, revision: revision + 1, updatedAt: now(world) }
    if (kept) Object.assign(kept, next)
    else
      world.state.conversations.push({
        ...next,
        id,
        accountId: c.get('account').id,
        createdAt: now(world),
      })
    return done(c, { revision: next.revision })
  })

  api.get('/ai-tasks/lookup', (c) => {
    const { requestId } = readQuery<{ requestId: string }>(c, { requestId: text({ min: 1 }) })
    const world = c.get('world')
    const generation = mine(c, world.state.generations).find((one) => one.requestId === requestId)
    return done(c, generation ? found(world, generation) : {})
  })
}

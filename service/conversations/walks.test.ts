/*
 * Drives a simulated phone through forty randomly picked actions per walk, with the walk's number
 * as seed. The actions order, retry, leave, reload and disturb calls, while a few shared counters
 * note what should exist by now. After each step the cards and the theme are held against those
 * counters. At the end the mishaps are called off, unfinished cards are pushed on, and the made
 * versions, points spent and ads are compared with figures taken before the app was opened.
 */
import { expect, it } from 'vitest'
import { nextOrderId } from '@/chat/conversation/taskCard'
import { chance } from '../creation/chance'
import { aiBrief } from '../testBodies'
import { startTalkPhone } from './talkPhone'

/** As many as are wanted: `WALKS=500 npx vitest run service/conversations/walks` takes some minutes. */
const WALKS = Number(process.env.WALKS ?? 12)
/**
 * The number of the first walk, which is also its seed: `WALKS=1 FIRST=37` runs walk 37 alone.
 */
const FIRST = Number(process.env.FIRST ?? 1)
const STEPS = 40

const CALLS = [
  ...['POST /ads', 'POST /ads/\\d+/generate', 'GET /ads/\\d+/active-generation', 'GET /ai-tasks/lookup'],
  ...['PUT /creator/.*', 'GET /creator/.*', 'GET /.*'],
]
const MISHAPS = ['lost', 'unanswered', 'late', 'endless', 'slow'] as const

/** A merchant who orders several versions at a time, with a bad signal, and is never where they were a moment ago. */
async function startWalk(seed: number) {
  const phone = await startTalkPhone()
  const { random, pick } = chance(seed)
  // Counts versions, not entries: one entry with a versionCount of 3 adds 3, one without the field
  // adds 1.
  const countAds = async () =>
    (await phone.ads()).reduce((sum, { versionCount = 1 }) => sum + versionCount, 0)
  const [ads, points] = [await countAds(), await phone.points()]
  const work = () => phone.creator().work
  const talk = () => phone.conversation()
  const cards = () => talk().tasks.value
  const steps: string[] = []
  let theme = ''
  let count = 0
  /** As cards, and without one. */
  let ordered = 0
  // Pictures made without a card that the merchant has since gone on to adjust; one still on show
  // is added in `finish`.
  let madeInPlace = 0

  // Does nothing when the draft is locked, has media or no theme, or the talk is not open. The
  // step still counts and is listed.
  async function generate(outputCount: number): Promise<void> {
    const { isLocked, media, draft } = work()
    if (isLocked.value || media.value.length > 0 || !theme || talk().stage.value !== 'open') return
    draft.value.outputCount = outputCount
    await phone.settle()
    const { generation } = phone.creator()
    generation.accepted.value = true
    const known = cards().length
    if (outputCount > 1 || known > 0) {
      // Not awaited at once, so that the phone can settle and let time pass while the order is
      // under way.
      const ordering = talk().dispatchBatch()
      await phone.settle()
      // The plan may take its time.
      if (work().isBusy.value) await phone.pass(35)
      // Only an accepted order counts. With 2 cards known and 3 versions ordered, there must be 5
      // cards afterwards, or still 2 if it was turned down.
      if (await ordering) ordered += outputCount
      expect(cards().length - known, steps.join(', ')).toBe((await ordering) ? outputCount : 0)
    } else {
      void generation.generate()
      await phone.settle()
    }
  }

  const actions = {
    async type() {
      if (work().media.value.length > 0 && phone.creator().versions.adjust()) madeInPlace++
      if (work().isLocked.value || work().media.value.length || talk().stage.value !== 'open') return
      // The running count makes each typed theme different, so an older draft that comes back is
      // noticed in `step`.
      theme = work().draft.value.theme = `${++count}`
      work().draft.value.messages.push({ role: 'user', text: theme, at: new Date().toISOString() })
      await phone.settle()
    },
    order: () => generate(pick([1, 2, 3])),
    check: () => void (cards().length && talk().queryCard(pick(cards()).localId)),
    checkAll: () => void talk().queryBatch(),
    retry() {
      const failed = cards().filter(({ status }) => status === 'failed')
      if (!failed.length) return
      const { localId } = pick(failed)
      // Asked twice without waiting, like a double tap. `ordered` stays as it is, so a second card
      // or payment would fail the walk.
      void talk().retryCard(localId)
      void talk().retryCard(localId)
    },
    back() {
      const known = cards().length
      talk().returnToChat()
      // Going back may itself add cards, so whatever it adds is taken as ordered; `finish` then
      // expects each to be done and paid.
      ordered += cards().length - known
      return phone.settle()
    },
    settle: phone.settle,
    wait: () => phone.pass(pick([1, 3, 12, 35, 65])),
    reload: () => phone.reload(),
    async closeApp() {
      const id = talk().conversationId.value
      if (id && talk().stage.value === 'open') await phone.findAgain(id)
    },
    mishap: () => phone.befall(pick(CALLS), pick(MISHAPS)),
    refuse: () =>
      phone.elsewhere('POST /service/switches', { feature: 'refuseGeneration', value: 'quota_exceeded' }),
    allow: () => phone.elsewhere('POST /service/switches', { feature: 'refuseGeneration', value: '' }),
    /** A colleague, on a phone that shows the card as it was. */
    async retryElsewhere() {
      const failed = cards().filter(({ status, adId }) => status === 'failed' && adId > 0)
      if (!failed.length) return
      const { adId, requestId, conversationId, messageId } = pick(failed)
      // A further attempt at a card that exists, so `ordered` does not grow and one payment is
      // still expected for it.
      const brief = aiBrief({ requestId: nextOrderId(requestId), conversationId, messageId })
      await phone.elsewhere(`POST /ads/${adId}/generate?aiConsent=1`, brief)
    },
    async nextPhone() {
      const id = talk().conversationId.value
      if (!id || talk().stage.value !== 'open' || work().isBusy.value) return
      phone.calm()
      await phone.pass(35)
      if (!(await talk().save()) || !theme || work().adId.value || phone.mayHaveAd()) return
      // Emptied only once the talk is saved, so that the theme checked after this step cannot come
      // from this browser's storage.
      window.localStorage.clear()
      window.sessionStorage.clear()
      await phone.open(`/create/ai?conv=${id}`)
    },
    async leave() {
      await phone.go('/home')
      if (random() < 0.5) await phone.pass(pick([1, 12, 35]))
    },
  }

  async function comeBack(): Promise<void> {
    if (phone.address() === '/home') await phone.back()
    if (phone.stage() === 'open' && phone.creator().leaving.isAsked.value) {
      phone.creator().leaving.stay()
      await phone.settle()
    }
    if (phone.stage() !== 'open' || talk().stage.value === 'failed') {
      phone.calm()
      await phone.reload()
    }
    if (talk().stage.value === 'loading') await phone.pass(35)
  }

  async function step(): Promise<void> {
    await comeBack()
    const name = pick(Object.keys(actions)) as keyof typeof actions
    // Noted before the action runs, so that a failing expectation also names the step it failed
    // in.
    steps.push(name)
    await actions[name]()
    await comeBack()
    if (theme) expect(work().draft.value.theme, steps.join(', ')).toBe(theme)
    expect(cards().length, steps.join(', ')).toBe(ordered)
  }

  /** Now with a good signal and room in the plan: every card has a way to its picture. */
  async function finish(): Promise<void> {
    phone.calm()
    await actions.allow()
    await phone.pass(70)
    for (let tries = 0; tries < 8; tries++) {
      await comeBack()
      if (phone.creator().generation.isGenerating.value) void phone.creator().generation.refreshTask()
      // Goes through a copy, since retries and queries may change the list meanwhile.
      for (const { localId, status } of [...cards()]) {
        if (status === 'failed') void talk().retryCard(localId)
        else if (status !== 'done') void talk().queryCard(localId)
        await phone.settle()
      }
      await phone.pass(14)
    }
    const results = madeInPlace + (work().media.value.length > 0 ? 1 : 0)
    // A version costs 10 points: with 5 ordered on cards and 2 made without, 70 points must be
    // gone, which gives 7.
    const found = {
      done: cards().filter(({ status, media }) => status === 'done' && media.length === 1).length,
      paid: (points - (await phone.points())) / 10,
      theme: work().draft.value.theme,
    }
    expect(
      found,
      `${steps.join(', ')}\n${JSON.stringify(cards().map(({ draftSnapshot: _, ...card }) => card))}`,
    ).toEqual({
      done: ordered,
      paid: ordered + results,
      theme,
    })
    // Without a conversation, or a signal for it, leaving makes an ad of the draft.
    const drafts = work().adId.value > 0 && work().media.value.length === 0 ? [1] : [0]
    if (phone.mayHaveAd()) drafts.push(1)
    // What remains after all versions are taken off is the draft's own ad. From 4 at first to 12
    // now, with 5 ordered and 2 results, 1 is left, which must be among the allowed counts.
    expect(drafts, steps.join(', ')).toContain((await countAds()) - ads - ordered - results)
  }

  await phone.open('/create/ai')
  return { step, finish, close: phone.close }
}

it.each(Array.from({ length: WALKS }, (_, index) => index + FIRST))(
  'every version that was ordered is made and paid once, and no word is lost: walk %i',
  async (seed) => {
    const walk = await startWalk(seed)
    try {
      for (let count = 0; count < STEPS; count++) await walk.step()
      await walk.finish()
    } finally {
      // Runs after a failed expectation too, so that the phone of one walk does not stay open into
      // the next.
      walk.close()
    }
  },
)

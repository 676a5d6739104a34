/*
 * Runs seeded random walks through the ad creator and checks that neither words nor money get
 * lost. Each walk draws actions by a merchant, a second window and a colleague, mixed with network
 * mishaps, and keeps its own tally of what was typed and how many ads were begun. After every step
 * the theme on the phone is compared with that tally. At the end the signal is calmed, the walk is
 * pushed on to a result, and results, ad versions, points and words are compared with the tally.
 */
import { expect, it, vi } from 'vitest'
import { listGeneratedMedia } from '@/ads/adContent'
import { savedDraft } from '@/creation/engine/session/adCreation'
import { chance } from './chance'
import { saveElsewhere, startCreatorPhone } from './creatorPhone'

// Whoever is asked about a newer version goes on with their own.
vi.mock('@/ui/sheets/askInSheet', () => ({ askInSheet: () => Promise.resolve('own') }))

/** As many as are wanted: `WALKS=500 npx vitest run service/creation/walks` takes two minutes. */
const WALKS = Number(process.env.WALKS ?? 12)
const STEPS = 50

const CALLS = ['POST /ads', 'PUT /ads/\\d+', 'GET /ads/\\d+', 'POST /ads/\\d+/generate', 'GET /.*']
const MISHAPS = ['lost', 'unanswered', 'late', 'endless', 'slow'] as const

/** A merchant who does anything at any moment, with a bad signal and a colleague at the same ad. */
async function startWalk(seed: number) {
  const phone = await startCreatorPhone()
  const { random, pick } = chance(seed)
  // What stood there before the walk is noted first, so that later only new ads are counted and
  // only the points spent since then.
  const [known, points] = [new Set((await phone.ads()).map(({ id }) => id)), await phone.points()]
  const newAds = async () => (await phone.ads()).filter(({ id }) => !known.has(id))
  // Read from the phone on each call, so that no action holds on to a creator from before a
  // reload.
  const work = () => phone.creator().work
  const generation = () => phone.creator().generation
  let count = 0
  /** What the merchant and the colleague have typed last, each into a field of their own. */
  const typed = { theme: '', facts: '' }
  /** How many ads there must be, each paid once. */
  let begun = 1
  // Serves as the message of the checks, so a failing walk prints the actions that led there.
  const steps: string[] = []

  /** Of two who save or generate at the very same moment, the service keeps what came last. */
  async function unfinishedAd() {
    const [ad] = await newAds()
    // While a request is under way, unclear or heard late, it would be open whose change comes
    // last, and the tally could no longer say which words to expect.
    const isAlone = !work().isBusy.value && generation().status.value !== 'unknown' && !phone.isHeardLate()
    return ad && isAlone && !listGeneratedMedia(ad).length ? ad : null
  }

  // Takes the answer of the call that makes a version, so a refused one is not counted. The
  // expected facts are emptied, which makes the last check take the saved ones.
  function begin(begins: boolean): Promise<void> {
    if (begins) begun++
    if (begins) typed.facts = ''
    return phone.settle()
  }

  function generate({ work, generation } = phone.creator()): void {
    if (!work.isLocked.value) generation.accepted.value = true
    void generation.generate()
  }

  const actions = {
    async type() {
      // The draw happens only during a save; half of those moments let the merchant type although
      // the draft may be locked.
      const isWhileSaving = work().activity.value === 'saving' && random() < 0.5
      if ((work().isLocked.value && !isWhileSaving) || work().media.value.length) return
      // The counter makes each text different, so an older one coming back is noticed. One in five
      // carries a failure text, which finish() later replaces by a bare number.
      typed.theme = work().draft.value.theme = `${++count}${random() < 0.2 ? ' fail: HTTP 429' : ''}`
      await phone.settle()
    },
    // Not awaited, so the next steps can fall into the middle of a save; the same goes for
    // generating and checking.
    save: () => void work().save(),
    generate: () => generate(),
    check: () => void generation().refreshTask(),
    settle: phone.settle,
    wait: () => phone.pass(pick([1, 3, 12, 35, 65])),
    reload: phone.reload,
    mishap: () => phone.befall(pick(CALLS), pick(MISHAPS)),
    adjust: () => begin(random() < 0.3 && phone.creator().versions.adjust()),
    derive: () => begin(random() < 0.3 && phone.creator().versions.derive(pick(['9:16', '16:9']))),
    async leave() {
      const { leaving } = phone.creator()
      await phone.go('/home')
      const isNew = !work().adId.value
      // What was sent and then given up may still come to stand among the ads.
      const ways = phone.mayHaveAd() ? (['save', 'stay'] as const) : (['save', 'discard', 'stay'] as const)
      // Without a question there is nothing to answer, and during a running request the walk
      // leaves the question alone.
      if (!leaving.isAsked.value || work().isBusy.value) return
      const way = pick(ways)
      steps.push(way)
      void leaving[way]()
      await phone.settle()
      if (way !== 'discard' || phone.address() !== '/home') return
      typed.theme = typed.facts = ''
      // A discarded ad without an id takes its count back: after one derive begun is 2, and
      // discarding that unsaved version makes it 1. It stays at 1 or more, as the walk still has
      // to end with an ad.
      if (isNew && begun > 1) begun--
    },
    reshape() {
      const { draft, isLocked, adId } = work()
      if (!isLocked.value && !adId.value) draft.value.ratio = pick(['9:16', '16:9'])
      return phone.settle()
    },
    async saveElsewhere() {
      const ad = await unfinishedAd()
      // The colleague writes facts while the merchant writes the theme, so both texts must survive
      // side by side.
      if (ad) await saveElsewhere(phone, ad, { facts: (typed.facts = `${++count}`) })
    },
    async generateInOtherWindow() {
      const [ad] = await newAds()
      if (!ad) return
      await phone.besides(`/create/template?adId=${ad.id}`, async (other) => {
        generate(other)
        // Half of the time both windows generate the same ad, which must still be paid once.
        if (random() < 0.5) generate()
        await phone.pass(pick([0, 1, 3, 12]))
      })
    },
    async generateElsewhere() {
      const ad = await unfinishedAd()
      const task =
        ad && (await phone.elsewhere<{ status: string } | null>(`GET /ads/${ad.id}/active-generation`))
      // A running or finished task rules out another one; after a failed one, or with none, the
      // colleague may start.
      if (!ad || (task && task.status !== 'failed')) return
      await phone.generateElsewhere(ad.id)
    },
  }

  async function comeBack(): Promise<void> {
    if (phone.address() === '/home') await phone.back()
    if (phone.stage() === 'open') return
    // Somewhere without a signal.
    phone.calm()
    await phone.reload()
  }

  async function step(): Promise<void> {
    await comeBack()
    const name = pick(Object.keys(actions)) as keyof typeof actions
    steps.push(name)
    await actions[name]()
    await comeBack()
    // An empty tally, as at the start or after a discard, leaves nothing to compare.
    if (typed.theme) expect(work().draft.value.theme, steps.join(', ')).toBe(typed.theme)
  }

  /** The merchant goes on until there is a result, now with a good signal. */
  async function finish(): Promise<void> {
    phone.calm()
    await phone.pass(35)
    for (let tries = 0; tries < 12 && phone.stage() === 'open' && !work().media.value.length; tries++) {
      await phone.pass(12)
      await comeBack()
      if (generation().status.value === 'unknown') actions.check()
      // A theme such as "7 fail: HTTP 429" is not all digits and gives way to the next number,
      // unless the draft is locked.
      if (!/^\d+$/.test(work().draft.value.theme) && !work().isLocked.value) {
        typed.theme = work().draft.value.theme = `${++count}`
      }
      actions.generate()
      await phone.pass(12)
    }
    const { media, adId, draft } = work()
    const ads = await newAds()
    const ad = ads.find(({ id }) => id === adId.value)
    const saved = ad && savedDraft(ad)
    // Ten points count as one charge: with begun at 2, the version counts must add up to 2 and 20
    // points must be gone.
    const found = {
      results: media.value.length,
      ads: ads.reduce((sum, { versionCount = 0 }) => sum + versionCount, 0),
      paid: (points - (await phone.points())) / 10,
      theme: draft.value.theme,
      facts: saved?.facts,
    }
    const wanted = { results: 1, ads: begun, paid: begun }
    // Where the tally is empty, the saved ad supplies the word, so the phone's theme must at least
    // agree with what was saved.
    const words = { theme: typed.theme || saved?.theme, facts: typed.facts || saved?.facts }
    expect(found, steps.join(', ')).toEqual({ ...wanted, ...words })
  }

  await phone.open(seed % 2 ? '/create/template' : '/create/ai')
  return { step, finish, close: phone.close }
}

// The index is the seed and stands in the test's title, so a failing walk can be found by its
// number. Odd seeds open the template page, even ones the AI page.
it.each(Array.from({ length: WALKS }, (_, index) => index + 1))(
  'one ad and one charge for each that was begun, no word lost and always a way on: walk %i',
  async (seed) => {
    const walk = await startWalk(seed)
    try {
      for (let count = 0; count < STEPS; count++) await walk.step()
      await walk.finish()
    } finally {
      walk.close()
    }
  },
)

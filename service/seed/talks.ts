import type { DialogueState, DialogueStep } from '@/creation/engine/dialogue/dialogueState'
import type { CreationDraft, DraftMessage } from '@/creation/engine/draft/creationDraft'
import type { Work } from './work'

type Scene = CreationDraft['scene']

function sceneOf({ poster: { picture, items } }: Work): Scene {
  if (picture === 'offer') return 'promotion'
  if (items.length > 1) return 'menu'
  return items.length > 0 ? 'product' : 'custom'
}

const STEPS: Partial<Record<Scene, readonly DialogueStep[]>> = {
  promotion: ['scene', 'theme', 'content', 'price', 'timing', 'style', 'assets'],
  menu: ['scene', 'theme', 'content', 'price', 'style', 'assets'],
  product: ['scene', 'theme', 'content', 'price', 'style', 'assets'],
}
const SHORT_TALK: readonly DialogueStep[] = ['scene', 'theme', 'content', 'style', 'assets']

/** What was said of a work in the chat, and what its draft keeps of that. An unfinished talk ends before the style. */
export function talkOf(work: Work, isFilm: boolean, madeAt: number) {
  const { headline, line, items } = work.poster
  const isUnfinished = work.madeBy === 'unfinished'
  const scene = sceneOf(work)
  const steps = STEPS[scene] ?? SHORT_TALK
  const trail = isUnfinished ? steps.slice(0, steps.indexOf('style')) : steps
  const facts = line || items.map(({ name }) => name).join('\n')
  const style = /[a-z]/i.test(headline) ? 'Warm colours, close to the food' : '暖色調，突出食物'

  const answers: Record<DialogueStep, Pick<DraftMessage, 'text' | 'key'>> = {
    scene: { text: '', key: `creatorFlow.scene_${scene}` },
    theme: { text: headline },
    holidayMode: { text: '', key: 'creatorFlow.blessing' },
    content: { text: facts },
    price: { text: '', key: 'creatorFlow.useItemPrices' },
    timing: { text: '', key: 'creatorFlow.omitTiming' },
    style: { text: style },
    assets: { text: '', key: items.length > 0 ? 'creatorFlow.useMaterials' : 'creatorFlow.noImages' },
  }
  const materials = items.length > 0 ? 'provided' : 'none'
  const at = new Date(madeAt).toISOString()
  const messages: DraftMessage[] = [
    { role: 'user', text: '', key: isFilm ? 'creator.intentvideo' : 'creator.intentimage', at },
    ...trail.flatMap((step): DraftMessage[] => [
      { role: 'assistant', text: '', key: `creatorFlow.q_${step}`, at },
      { role: 'user', ...answers[step], at },
    ]),
  ]
  const dialogue: DialogueState = {
    version: 1,
    current: isUnfinished ? 'style' : '',
    trail: [...trail],
    sceneConfirmed: true,
    holidayMode: '',
    priceDecision: trail.includes('price') ? 'content' : '',
    priceText: '',
    omitTiming: trail.includes('timing'),
    assetsChoice: isUnfinished ? '' : materials,
    templateTouched: false,
    composer: '',
    pending: null,
    referenceLink: '',
    referenceNotes: '',
  }
  const settings = { market: 'hk', safeInset: 5 }
  return { ...settings, scene, facts, style: isUnfinished ? '' : style, messages, dialogue }
}

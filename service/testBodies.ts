import { emptyDraft } from './seed/creations'

import type { Device } from '@/core/api/devices'
import type { TaskPlan } from '@/tasks/impact/plans'
import type { TimingBody } from '@/tasks/form/timing'

/** A store as its form sends it, for tests. */
export const shopNamed = (name: string) => ({
  name,
  industry: 'food',
  address: '',
  intro: '',
  logoUrl: '',
  images: [],
})

/** An ad as the chat and the templates save it, with something in its draft. */
export function aiAd(changed: object = {}) {
  const creation = { ...emptyDraft, name: 'Lunch', theme: 'Beef noodles', ...changed }
  const { name, storeId, ratio, outputType } = creation
  const contentData = { storeId, outputType, creation }
  return { name, storeId, adType: 'classic', aspectRatio: ratio, contentData }
}

/** What the AI is to make of it. */
export const aiBrief = (changes: object = {}) => ({
  requestId: crypto.randomUUID(),
  creationVersion: 2,
  products: [],
  storeName: '',
  showStoreName: true,
  style: 'auto',
  size: 'vertical',
  customText: '',
  overlayText: '',
  imageUrls: [],
  imageRoles: [],
  outputType: 'image',
  characterRefs: [],
  storeLogoUrl: '',
  generationStyle: 'free',
  imageModel: '',
  imageSize: '9:16',
  imageResolution: '2k',
  itemsPerPage: 6,
  showFields: ['name'],
  language: 'zh-HK',
  currency: 'HKD',
  ...changes,
})

/** The ad that carries the generation of a character. */
export const characterAd = (name: string, customText: string) => ({
  name,
  adType: 'character',
  aspectRatio: '3:4',
  contentData: { characterRefs: [], customText, images: [], imageSize: '3:4' },
})

export const characterBrief = (customText: string) => ({
  products: [],
  storeName: '',
  style: '',
  size: 'vertical',
  customText,
  imageUrls: [],
  imageRoles: [],
  characterRefs: [],
  outputType: 'image',
  imageModel: '',
  imageSize: '3:4',
  imageResolution: '',
  videoModel: '',
  videoDuration: 0,
  videoRatio: '',
  videoResolution: '',
  generateAudio: false,
  refVideoUrls: [],
  refAudioUrls: [],
  generationStyle: 'character',
  storeLogoUrl: '',
  overlayText: '',
  itemsPerPage: 0,
  language: 'zh-HK',
  currency: 'HKD',
})

type Call = <T>(request: string, body?: object) => Promise<{ data: T }>

/** What the app sends for a new task, once the service has planned it. */
export async function taskBody<More extends { name: string }>(
  call: Call,
  display: number,
  timing: TimingBody,
  more: More,
) {
  const { data: device } = await call<Device>(`GET /devices/${display}`)
  const { data: plan } = await call<TaskPlan>(`POST /devices/${display}/task-plan`, timing)
  return {
    ...timing,
    items: [{ adId: 128, imageSeconds: 10, videoPlays: 1 }],
    planToken: plan.token,
    resolution: '',
    requestId: more.name,
    expectStoreId: device.storeId,
    reviewAware: true,
    ...more,
  }
}

import type { NetworkPageModel } from './networkPage'

/** How far a display gets on its way to the service, in this order. */
export const CONNECT_STAGES = {
  sent: 'net.stageSent',
  router: 'net.stageRouter',
  internet: 'net.stageInternet',
  cloud: 'net.stageCloud',
  register: 'net.stageRegister',
} as const

/** How many are behind. The display reports a stage when it has reached it; the registration is only waited for. */
export function stagesDone(progress: NetworkPageModel['progressStage']): number {
  if (!progress) return 0
  const place = Object.keys(CONNECT_STAGES).indexOf(progress)
  return progress === 'register' ? place : place + 1
}

import type { NetworkPageModel } from './networkPage'

/** How far a display gets on its way to the service, in this order. */
const CONNECT_STAGES = {
  sent: 'net.stageSent',
  router: 'net.stageRouter',
  internet: 'net.stageInternet',
  cloud: 'net.stageCloud',
  register: 'net.stageRegister',
} as const

/** The keys of their words. The service knows a bound display already. */
export function connectStages(isBound: boolean): string[] {
  const { register, ...ofDisplay } = CONNECT_STAGES
  return isBound ? Object.values(ofDisplay) : [...Object.values(ofDisplay), register]
}

/** How many are behind. The display reports a stage when it has reached it; the registration is only waited for. */
export function stagesDone(progress: NetworkPageModel['progressStage']): number {
  if (!progress) return 0
  const place = Object.keys(CONNECT_STAGES).indexOf(progress)
  return progress === 'register' ? place : place + 1
}

import type { Translate } from '@/core/messages/catalog'
import type { AssetPlace } from '@/playback/works/positions'
import { isOpenEnd, joined, momentText, spanWithinText } from '@/playback/schedule/spanTexts'
import { conflictModeLabel, insertAssetLabels } from './impactTexts'
import { versionOf, type ImpactDevice, type ImpactView, type OrderedAd } from './impactView'
import type { InsertPlan } from './plans'
import { replaceRunLength } from './replaceRun'

interface Insertion {
  plan: InsertPlan
  /** Names of the works that come in. */
  works: readonly string[]
  /** The gap that they fill or, with `replace`, the asset that leaves for them. */
  position: AssetPlace
  replace: boolean
  device: ImpactDevice
  notes?: readonly string[]
}

/** What a task plays before and after works join it, or take the place of one of its assets. */
export function buildInsertImpact(translate: Translate, insertion: Insertion): ImpactView {
  const { plan, works, position, replace, device, notes = [] } = insertion
  const mode = replace ? 'swap' : 'add'
  const before: OrderedAd[] = insertAssetLabels(translate, plan).map((title) => ({ title }))
  const after: OrderedAd[] = [
    ...before.slice(0, position),
    ...works.map((title) => ({ title, pending: true })),
    ...before.slice(position + (replace ? replaceRunLength(plan, position) : 0)),
  ]
  const countAds = ({ length: n }: readonly OrderedAd[]) => translate('play.ciAds', { n }, n)
  const where = placeText(translate, insertion)
  const detail = {
    names: works.map((name) => translate('play.ciQuoted', { name })).join(translate('play.ciListSep')),
    where,
    span: spanWithinText(translate, plan.startTime, plan.endTime),
  }

  return {
    mode,
    title: plan.name,
    rows: [
      [translate('play.ciMode'), conflictModeLabel(translate, mode)],
      [translate('play.ciPosition'), where],
      [translate('play.ciStart'), translate('play.ciAsap')],
      [
        translate('play.ciEnd'),
        isOpenEnd(plan.endTime)
          ? translate('play.ciKeepOpen')
          : translate('play.ciKeepEnd', { time: momentText(plan.endTime) }),
      ],
    ],
    devices: [device],
    changes: [
      {
        key: `task-${plan.scheduleId}`,
        title: plan.name,
        meta: joined(
          device.name,
          translate(plan.running ? 'play.cRunning' : 'play.cUpcoming'),
          plan.temporary && translate('play.cTemporary'),
        ),
        danger: false,
        effect: translate(replace ? 'play.ciSwapContent' : 'play.ciAdjustContent'),
        before: countAds(before),
        after: countAds(after),
        detail: translate(replace ? 'play.ciSwapDetail' : 'play.ciAddDetail', detail),
        retention: translate('play.ciKeepSchedule'),
        order: { before, after },
      },
    ],
    unaffected: plan.unaffectedCount,
    ending: translate('play.ciEndingKeep'),
    notes,
    confirmLabel: translate(replace ? 'play.ciConfirmSwap' : 'play.ciConfirmAdd'),
    danger: false,
    version: versionOf(plan),
  }
}

function placeText(translate: Translate, { plan, position, replace }: Insertion): string {
  if (replace) return translate('play.ciAtItem', { n: position + 1 })
  if (position === 0) return translate('play.ciAtFirst')
  if (position >= plan.assets.length) return translate('play.ciAtLast')
  return translate('play.ciAfterItem', { n: position })
}

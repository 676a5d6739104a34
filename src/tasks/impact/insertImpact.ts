/*
 * Turns the plan for one task into the view a merchant confirms before works are put into it. The
 * plan's assets become a list of titles, the works are spliced in at `position`, and both lists go
 * into a single change together with their counts. Whether any asset leaves decides between adding
 * and swapping, and so picks the mode, effect, detail and button texts. The task's own end is kept
 * either way, so neither form is marked as dangerous.
 */
import { formatPaddedMoment } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { isOpenEnd, spanWithinText } from '@/playback/schedule/spanTexts'
import type { AssetPlace } from '@/playback/works/positions'
import { conflictModeLabel, insertAssetLabels, type AssetNames } from './impactTexts'
import { versionOf, type ImpactDevice, type ImpactView, type OrderedAd } from './impactView'
import type { InsertPlan } from './plans'

interface Insertion {
  plan: InsertPlan
  names: AssetNames
  /** Names of the works that come in. */
  works: readonly string[]
  /** The gap that they fill or, where assets leave for them, the first of those. */
  position: AssetPlace
  /**
   * How many assets go, counted from `position` on; 0 means that the works only join.
   */
  leaving: number
  device: ImpactDevice
  notes?: readonly string[]
}

/** What a task plays before and after works join it, or take the place of one of its assets. */
export function buildInsertImpact(insertion: Insertion): ImpactView {
  const { plan, names, works, position, leaving, device, notes = [] } = insertion
  const replace = leaving > 0
  const mode = replace ? 'swap' : 'add'
  // Labelled once, from the whole plan: an unnamed picture that counts as the third keeps that
  // number in `after`, even when an earlier one leaves.
  const before: OrderedAd[] = insertAssetLabels(plan, names).map((title) => ({ title }))
  // With A, B, C, position 1 and work X, leaving 1 gives A, X, C and leaving 0 gives A, X, B, C.
  // At position 3 the last slice is empty, so X ends the list.
  const after: OrderedAd[] = [
    ...before.slice(0, position),
    ...works.map((title) => ({ title, pending: true })),
    ...before.slice(position + leaving),
  ]
  const countAds = ({ length: n }: readonly OrderedAd[]) => t('play.ciAds', { n }, n)
  const where = placeText(insertion)
  const detail = {
    names: works.map((name) => t('play.ciQuoted', { name })).join(t('play.ciListSep')),
    where,
    span: spanWithinText(plan.startTime, plan.endTime),
  }

  return {
    mode,
    title: plan.name,
    rows: [
      [t('play.ciMode'), conflictModeLabel(mode)],
      [t('play.ciPosition'), where],
      [t('play.ciStart'), t('play.ciAsap')],
      [
        t('play.ciEnd'),
        isOpenEnd(plan.endTime)
          ? t('play.ciKeepOpen')
          : t('play.ciKeepEnd', { time: formatPaddedMoment(plan.endTime) }),
      ],
    ],
    devices: [device],
    changes: [
      {
        key: `task-${plan.scheduleId}`,
        title: plan.name,
        meta: joined(
          device.name,
          t(plan.running ? 'play.cRunning' : 'play.cUpcoming'),
          plan.temporary && t('play.cTemporary'),
        ),
        danger: false,
        effect: t(replace ? 'play.ciSwapContent' : 'play.ciAdjustContent'),
        before: countAds(before),
        after: countAds(after),
        detail: t(replace ? 'play.ciSwapDetail' : 'play.ciAddDetail', detail),
        retention: t('play.ciKeepSchedule'),
        order: { before, after },
      },
    ],
    unaffected: plan.unaffectedCount,
    ending: t('play.ciEndingKeep'),
    notes,
    confirmLabel: t(replace ? 'play.ciConfirmSwap' : 'play.ciConfirmAdd'),
    danger: false,
    version: versionOf(plan),
  }
}

/**
 * A swap names the item that leaves, even at either end, so `leaving` has to be looked at first.
 * Otherwise `position` is a gap counted from 0: among three assets, 0 is before all, 3 is behind
 * all, and 1 is after item 1, which is why only the swap adds one.
 */
function placeText({ plan, position, leaving }: Insertion): string {
  if (leaving) return t('play.ciAtItem', { n: position + 1 })
  if (position === 0) return t('play.ciAtFirst')
  if (position >= plan.assets.length) return t('play.ciAtLast')
  return t('play.ciAfterItem', { n: position })
}

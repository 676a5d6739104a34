import { t } from '@/core/messages/catalog'
import type { Badge } from '@/ui/tone'
import { formatCents } from '../money'
import type { TermMonths } from '../periods'
import type { BillingPlan, BillingSummary } from '../records'
import {
  extraDeviceLimit,
  extraDeviceMinimum,
  isDowngrade,
  isValidExtraDevices,
  planAction,
  type PlanAction,
} from './planAction'
import { quotePlan } from './quotePlan'
import {
  readExtraDevices,
  selectedMonths,
  selectedPlan,
  type BillingAccount,
  type Selection,
} from './selection'
import { extraDeviceTermCents, summaryTermMonths } from './terms'

/** What the selection comes to. */
export interface PlanChoice {
  plan: BillingPlan
  months: TermMonths
  /** What it means for the plan that runs. */
  action: PlanAction
  /** It can only begin when the plan that runs has ended. */
  isSmaller: boolean
  extraDevices: number
  extraError: string
  /** Less and more extra devices than these cannot be chosen. */
  least: number
  most: number
  /** A dash while the number of devices is none. */
  price: string
  /** Of one extra device, in the time that `unit` names. */
  unitPrice: string
  unit: string
}

function extraDevicesError(plan: BillingPlan, summary: BillingSummary, typed: number): string {
  const most = extraDeviceLimit(plan, summary)
  const least = extraDeviceMinimum(plan, summary)
  if (!isValidExtraDevices(plan, summary, typed)) {
    return most > 0 ? t('billing.extraError', { max: most }) : t('billing.extraUnsupported')
  }
  return typed < least ? t('billing.extraNoReduce', { n: least }) : ''
}

const unitText = (months: TermMonths) =>
  ({ 1: t('billing.unitMonth'), 3: t('billing.unitQuarter'), 12: t('billing.unitYear') })[months]

export function planChoice(account: BillingAccount, selection: Selection): PlanChoice | null {
  const { plans, summary } = account
  const plan = selectedPlan(account, selection)
  if (!plan) return null
  const typed = readExtraDevices(selection.extraText)
  const extraDevices = typed || 0
  const extraError = extraDevicesError(plan, summary, typed)
  const months = selectedMonths(account, selection)
  const { action, cents } = quotePlan(plan, summary, plans, extraDevices, months)
  const unitMonths = action === 'upgrade' ? summaryTermMonths(summary) : months
  const money = (amount: number) => formatCents(amount, plan.currency).text
  return {
    plan,
    months,
    action,
    extraDevices,
    extraError,
    isSmaller: isDowngrade(plan, summary, plans),
    least: extraDeviceMinimum(plan, summary),
    most: extraDeviceLimit(plan, summary),
    price: extraError ? '—' : money(cents),
    unitPrice: money(extraDeviceTermCents(plan, unitMonths)),
    unit: unitText(unitMonths),
  }
}

/** How a plan stands to the one that runs, where that is worth a word. */
export function planBadge(plan: BillingPlan, { plans, summary }: BillingAccount): Badge | null {
  const action = planAction(plan, summary, plans)
  if (action === 'renew') return { label: t('billing.currentBadge'), tone: 'success' }
  return action === 'downgrade' ? { label: t('billing.downgradeFlag'), tone: 'neutral' } : null
}

import { plainDigits } from '@/core/text/digits'
import { isBillingTerm, type TermMonths } from '../periods'
import type { BillingPlan, BillingSummary } from '../records'
import {
  currentExtraDevices,
  defaultExtraDevices,
  hasActiveSubscription,
  initialExtraDevices,
  isDowngrade,
  isValidExtraDevices,
} from './planAction'
import { firstChoice, sellablePlans } from './sellablePlans'
import { planTerm, summaryTermMonths } from './terms'

export interface BillingAccount {
  plans: readonly BillingPlan[]
  summary: BillingSummary
}

/** What the merchant has chosen on the page of the plans. */
export interface Selection {
  /** Of a plan; empty for none. */
  code: string
  /** Extra devices, as typed. */
  extraText: string
  months: TermMonths
  /** A smaller plan has a period of its own: looking at one leaves the other as it was. */
  downgradeMonths: TermMonths
}

export const NO_SELECTION: Selection = { code: '', extraText: '0', months: 1, downgradeMonths: 1 }

/** The extra devices that a text names, or NaN. */
export function readExtraDevices(text: string): number {
  const digits = plainDigits(text).trim()
  return /^\d+$/.test(digits) ? Number(digits) : NaN
}

export function selectedPlan({ plans }: BillingAccount, { code }: Selection): BillingPlan | undefined {
  return sellablePlans(plans).find((plan) => plan.code === code)
}

const isSmaller = ({ plans, summary }: BillingAccount, plan: BillingPlan | undefined) =>
  plan !== undefined && isDowngrade(plan, summary, plans)

export function selectedMonths(account: BillingAccount, selection: Selection): TermMonths {
  const { months, downgradeMonths } = selection
  return isSmaller(account, selectedPlan(account, selection)) ? downgradeMonths : months
}

/** Anything but a period of the plans changes nothing; one that this plan is not sold for becomes a month. */
export function selectTerm(account: BillingAccount, selection: Selection, wanted: unknown): Selection {
  const term = Number(wanted)
  if (!isBillingTerm(term)) return selection
  const plan = selectedPlan(account, selection)
  const months = !plan || planTerm(plan, term) ? term : 1
  return isSmaller(account, plan) ? { ...selection, downgradeMonths: months } : { ...selection, months }
}

export function selectPlan(account: BillingAccount, selection: Selection, plan: BillingPlan): Selection {
  const { plans, summary } = account
  const extraText = String(initialExtraDevices(plan, summary, plans))
  const selected = plan.code === selection.code ? selection : { ...selection, code: plan.code, extraText }
  const isOffered = planTerm(plan, selectedMonths(account, selected))
  return isOffered ? selected : selectTerm(account, selected, 1)
}

/** The selection as long as its plan is sold, else the one to begin with. */
export function validSelection(account: BillingAccount, selection: Selection): Selection {
  if (selectedPlan(account, selection)) return selection
  const { plans, summary } = account
  const plan = firstChoice(plans, summary)
  const extraText = String(plan ? defaultExtraDevices(plan, summary) : 0)
  const months = hasActiveSubscription(summary) ? summaryTermMonths(summary) : selection.months
  return selectTerm(account, { ...selection, code: plan?.code ?? '', extraText }, months)
}

/** The plan that runs, with its extra devices. A choice was made for these, and ends with them. */
export function runningPlan({ summary }: BillingAccount): string {
  return `${hasActiveSubscription(summary) ? summary.planCode : 'none'}-${currentExtraDevices(summary)}`
}

/** What the account reads as now. */
export function selectionSince(before: BillingAccount, now: BillingAccount, selection: Selection): Selection {
  return validSelection(now, runningPlan(before) === runningPlan(now) ? selection : NO_SELECTION)
}

/** What an address or another page asks for, as far as it is sold. */
export function wantedSelection(
  account: BillingAccount,
  wanted: { plan?: unknown; extra?: unknown; term?: unknown },
): Selection {
  const first = validSelection(account, NO_SELECTION)
  const plan = sellablePlans(account.plans).find(({ code }) => code === wanted.plan)
  if (!plan) return first
  const selected = selectPlan(account, first, plan)
  const extra = readExtraDevices(String(wanted.extra))
  const isSold = isValidExtraDevices(plan, account.summary, extra)
  return selectTerm(account, isSold ? { ...selected, extraText: String(extra) } : selected, wanted.term)
}

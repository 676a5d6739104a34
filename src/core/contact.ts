import { settings } from './settings'

/** Who runs the app, and the mailboxes that its texts name. */
export const OPERATOR_NAME = settings.operatorName
export const PRODUCT_EMAIL = settings.productEmail
export const SUPPORT_EMAIL = settings.supportEmail

export function mailtoLink(address: string): string {
  return `mailto:${address}`
}

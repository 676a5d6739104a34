import type { ApiEnvelope, BillingBlockReason } from './errors'

/** What the client starts above itself. The app hands it in at start, because core knows no screens. */
export interface ClientLinks {
  currentRoute(): { name: unknown; fullPath: string }
  openSignIn(query: Record<string, string>): void
  /** Rejects when AI may not process the merchant's material. */
  requireAIConsent(kind: 'action' | 'assist', isSameUser: () => boolean): Promise<void>
  handleAIConsentRequired(refusal: ApiEnvelope): void
  showBillingBlock(reason: BillingBlockReason): void
}

export let links: ClientLinks = {
  currentRoute: () => ({ name: undefined, fullPath: '/' }),
  openSignIn: () => {},
  requireAIConsent: () => Promise.reject(new Error('Nobody can be asked.')),
  handleAIConsentRequired: () => {},
  showBillingBlock: () => {},
}

export function connectClient(given: Partial<ClientLinks>): void {
  links = { ...links, ...given }
}

import type { ApiEnvelope, BillingBlockReason } from './errors'

/** What the client starts above itself. The app hands it in at start, because core knows no screens. */
export interface ClientLinks {
  currentRoute(): { name: unknown; fullPath: string }
  openSignIn(query: Record<string, string>): void
  ensureAIConsent(kind: 'action' | 'assist'): Promise<boolean>
  handleAIConsentRequired(refusal: ApiEnvelope): void
  showBillingBlock(reason: BillingBlockReason): void
}

export let links: ClientLinks = {
  currentRoute: () => ({ name: undefined, fullPath: '/' }),
  openSignIn: () => {},
  ensureAIConsent: () => Promise.resolve(false),
  handleAIConsentRequired: () => {},
  showBillingBlock: () => {},
}

export function connectClient(given: Partial<ClientLinks>): void {
  links = { ...links, ...given }
}

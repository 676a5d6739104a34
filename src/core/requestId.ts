/** The service does nothing twice for one id: each submission has its own, and sends it again with every retry. */
export function newRequestId(): string {
  // Browsers have it on secure addresses only.
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID()
  return `req-${Date.now()}-${Math.random().toString(36).slice(2, 10)}`
}

const METHODS = new Map<unknown, string>([
  ['paypal', 'billing.methodPaypal'],
  ['mock', 'billing.methodMock'],
  ['bank_transfer', 'billing.methodBankTransfer'],
  ['fps', 'billing.methodFps'],
  ['payme', 'billing.methodPayme'],
  ['cash', 'billing.methodCash'],
  ['stripe_link', 'billing.methodStripeLink'],
])

/** The text that names how an order was paid. */
export function paymentMethodKey(method: string | undefined): string {
  return METHODS.get(method) ?? 'billing.methodOther'
}

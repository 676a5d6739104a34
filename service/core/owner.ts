import { refuse, type Call } from './answers'

/** Of a list with everybody's records, those of the merchant who asks. */
export function mine<T extends { accountId: number | null }>(c: Call, list: readonly T[]): T[] {
  const { id } = c.get('account')
  return list.filter(({ accountId }) => accountId === id)
}

/** The merchant's own record that a path or body names. */
export function own<T extends { id: number; accountId: number | null }>(
  c: Call,
  list: readonly T[],
  id: unknown,
  refuseMissing: () => never = () => refuse(404, 'notFound', { reason: 'not_found' }),
): T {
  return mine(c, list).find((record) => record.id === Number(id)) ?? refuseMissing()
}

/** Runs independent requests of one action, a few at a time, and waits for all of them, failed ones included. */
export async function inGroups<T, R>(
  items: readonly T[],
  run: (item: T, index: number) => Promise<R>,
  size = 6,
): Promise<PromiseSettledResult<R>[]> {
  const results: PromiseSettledResult<R>[] = []
  let next = 0
  async function worker(): Promise<void> {
    while (next < items.length) {
      const index = next++
      const [result] = await Promise.allSettled([run(items[index] as T, index)])
      results[index] = result
    }
  }
  await Promise.all(Array.from({ length: size }, worker))
  return results
}

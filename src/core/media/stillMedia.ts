/** Whether the merchant's connection asks for less. Not every browser tells. */
export function savesData(): boolean {
  const { connection } = navigator as Navigator & { connection?: { saveData?: boolean } }
  return connection?.saveData === true
}

/** Whether pictures stay as they are and films wait, for who asks for less motion or less data. */
export function prefersStillMedia(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches || savesData()
}

/*
 * Runs one camera scan at a time behind a sheet and hands the first code read to the caller.
 * Opening and stopping both take a new turn from the same latestWins, so each await in the opening
 * is followed by a check that its turn still counts.
 */
import { nextTick, onScopeDispose, ref, watch } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import type { QrScanner } from './qrScanner'

export const QR_VIEW_ID = 'tarvo-qr-reader'

/** The scan sheet's camera, from opening the sheet to the first code that it reads. */
export function useQrScan(onCode: (text: string) => void) {
  const begin = latestWins()
  const scanShown = ref(false)
  const cameraState = ref<'starting' | 'ready' | 'failed'>('starting')
  let active: QrScanner | null = null

  async function openCamera(): Promise<void> {
    const isCurrent = begin()
    cameraState.value = 'starting'
    // Lets Vue render what scanShown has just switched on before a scanner is created for
    // QR_VIEW_ID.
    await nextTick()
    let scanner: QrScanner | null = null
    try {
      const { createQrScanner } = await import('./qrScanner')
      if (!isCurrent()) return
      active = scanner = createQrScanner(QR_VIEW_ID)
      await scanner.start((text) => {
        if (!isCurrent()) return
        // Stopping comes first: it ends this turn, so a further read from the same scanner is
        // dropped by the check above.
        stopQrScan()
        onCode(text.trim())
      })
      // The sheet may have closed while the camera was starting; the scanner is then stopped and
      // the state left alone.
      if (isCurrent()) cameraState.value = 'ready'
      else void scanner.stop()
    } catch {
      void scanner?.stop()
      if (isCurrent()) cameraState.value = 'failed'
    }
  }

  async function startQrScan(): Promise<void> {
    if (scanShown.value) return
    scanShown.value = true
    await openCamera()
  }
  // The merchant may have allowed the camera meanwhile.
  watch(comebacks, () => scanShown.value && cameraState.value === 'failed' && openCamera())

  function stopQrScan(): void {
    begin()
    scanShown.value = false
    void active?.stop()
    active = null
  }
  onScopeDispose(stopQrScan)

  return { scanShown, cameraState, startQrScan, stopQrScan }
}

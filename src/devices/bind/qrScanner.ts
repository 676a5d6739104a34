import { Html5Qrcode, Html5QrcodeSupportedFormats } from 'html5-qrcode'

export interface QrScanner {
  start: (onText: (text: string) => void) => Promise<void>
  stop: () => Promise<void>
}

/** Reads QR codes with the rear camera, which it shows in the element of that id. */
export function createQrScanner(viewId: string): QrScanner {
  const camera = new Html5Qrcode(viewId, {
    verbose: false,
    formatsToSupport: [Html5QrcodeSupportedFormats.QR_CODE],
  })
  return {
    async start(onText) {
      await camera.start({ facingMode: 'environment' }, { fps: 10, qrbox: 220 }, onText, undefined)
    },
    async stop() {
      try {
        if (camera.isScanning) await camera.stop()
        camera.clear()
      } catch {
        // The view is gone already.
      }
    },
  }
}

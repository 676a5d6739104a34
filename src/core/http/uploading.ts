interface Upload {
  method: string
  headers: Record<string, string>
  body?: BodyInit
  signal: AbortSignal
  onProgress: (progress: { loaded: number; total?: number }) => void
  /** Milliseconds that the service may take once it has everything. */
  answerTimeout?: number
}

const MINUTE = 60_000
/** A timer that comes so much later than it should was held up by a phone that slept. */
const SLEEP = 5000

/**
 * `fetch` that tells how much of the body is on its way, which the browser's own cannot. It may take as long as it
 * moves, and gives up after a minute without a byte.
 */
export function fetchWithProgress(address: string, upload: Upload): Promise<Response> {
  const { method, headers, body, signal, onProgress, answerTimeout = MINUTE } = upload
  return new Promise((resolve, reject) => {
    signal.throwIfAborted()
    const request = new XMLHttpRequest()
    let silence: ReturnType<typeof setTimeout> | undefined
    function giveUpAfter(patience: number): void {
      clearTimeout(silence)
      const due = Date.now() + patience
      silence = setTimeout(() => {
        if (Date.now() > due + SLEEP) return giveUpAfter(patience)
        reject(new Error('timeout'))
        request.abort()
      }, patience)
    }
    request.open(method, address)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ loaded, total, lengthComputable }) => {
      giveUpAfter(MINUTE)
      onProgress({ loaded, total: lengthComputable ? total : undefined })
    }
    request.upload.onload = () => giveUpAfter(answerTimeout)
    request.onload = () => resolve(new Response(request.responseText || null, { status: request.status }))
    request.onerror = () => reject(new TypeError('Failed to fetch'))
    request.onabort = () => reject(signal.reason)
    request.onloadend = () => clearTimeout(silence)
    signal.addEventListener('abort', () => request.abort())
    request.send(body as XMLHttpRequestBodyInit)
    giveUpAfter(MINUTE)
  })
}

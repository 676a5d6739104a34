interface Upload {
  method: string
  headers: Record<string, string>
  body?: BodyInit
  signal: AbortSignal
  onProgress: (progress: { loaded: number; total?: number }) => void
}

/** `fetch` that tells how much of the body is on its way, which the browser's own cannot. */
export function fetchWithProgress(address: string, upload: Upload): Promise<Response> {
  const { method, headers, body, signal, onProgress } = upload
  return new Promise((resolve, reject) => {
    signal.throwIfAborted()
    const request = new XMLHttpRequest()
    request.open(method, address)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ loaded, total, lengthComputable }) =>
      onProgress({ loaded, total: lengthComputable ? total : undefined })
    request.onload = () => resolve(new Response(request.responseText || null, { status: request.status }))
    request.onerror = () => reject(new TypeError('Failed to fetch'))
    request.onabort = () => reject(signal.reason)
    signal.addEventListener('abort', () => request.abort())
    request.send(body as XMLHttpRequestBodyInit)
  })
}

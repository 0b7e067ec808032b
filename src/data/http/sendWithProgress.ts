export interface Upload {
  readonly headers: Headers
  readonly body: FormData | Blob
  readonly signal: AbortSignal
  /** How many bytes of the whole have left. */
  readonly onProgress: (sent: number, total: number) => void
}

/** Posts a form or a file like `fetch`, which can't tell how much of it has left. */
export function sendWithProgress(url: URL, { headers, body, signal, onProgress }: Upload): Promise<Response> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('POST', url)
    request.responseType = 'blob'
    headers.forEach((value, name) => {
      request.setRequestHeader(name, value)
    })
    request.upload.onprogress = ({ loaded, total }) => onProgress(loaded, total)
    request.onload = () => {
      const { status, statusText } = request
      const lines = request.getAllResponseHeaders().trim().split('\r\n').filter(Boolean)
      const answered = lines.map((line) => /^(.*?): ?(.*)$/.exec(line)?.slice(1) as [string, string])
      const empty = request.response.size === 0 // some answers must not have a body
      resolve(new Response(empty ? null : request.response, { status, statusText, headers: answered }))
    }
    request.onerror = () => reject(new TypeError('Failed to upload'))
    request.onabort = () => reject(signal.reason)
    signal.addEventListener('abort', () => request.abort())
    if (signal.aborted) reject(signal.reason)
    else request.send(body)
  })
}

import { parseAnswerFrom } from '@/rules/answers'

export interface HttpRequest {
  url: string
  method?: string
  /** The query of a GET, the JSON body of every other method. */
  data?: unknown
  headers?: Record<string, string>
  timeout?: number
}

export interface HttpAnswer {
  status: number
  headers: Record<string, string>
  /** The parsed JSON in the shape that all answers have here, or the text when it is none. */
  data: any
}

export interface HttpUpload {
  url: string
  /** As the picture picker gave it. */
  filePath: string
  name: string
  formData?: Record<string, unknown>
  headers?: Record<string, string>
  timeout?: number
}

/** Why a call got no answer; the message holds "timeout" when it took too long. */
export class HttpFailure extends Error {
  get errMsg() {
    return this.message
  }
}

type Transport = (request: Request) => Promise<Response>

declare global {
  interface Window {
    /** Answers to calls that the page made before the app's script had arrived, by address. */
    aheadAnswers?: Record<string, { request: Request; answer: Promise<Response> } | undefined>
  }
}

const headersOf = ({ headers }: Request) => JSON.stringify([...headers])

/**
 * Sends a call, or takes over the answer to one that was sent ahead. Each serves once, and only who asks as the same
 * person: the token may be another one by now.
 */
export const sendDirectly: Transport = request => {
  const answers = globalThis.window?.aheadAnswers
  const ahead = request.method === 'GET' ? answers?.[request.url] : undefined
  if (!ahead) return fetch(request)
  delete answers![request.url]
  return headersOf(ahead.request) === headersOf(request) ? ahead.answer : fetch(request)
}

let transport: Transport = sendDirectly

/** Lets the simulator stand between the app and its server, and tests call the server without a socket. */
export function useTransport(other: Transport) {
  transport = other
}

/** Sends a request on the road that all of them take, and leaves its answer to the caller. */
export const sendThrough: Transport = request => transport(request)

const DEFAULT_TIMEOUT = 60_000
// The longest that a timer can wait.
const LONGEST_TIMEOUT = 2 ** 31 - 1

/** Gives up what takes too long. `what` begins the message of a failure. */
async function inTime<Result>(
  what: string,
  transfer: (signal: AbortSignal) => Promise<Result>,
  timeout = DEFAULT_TIMEOUT,
) {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), Math.min(timeout, LONGEST_TIMEOUT))
  // A call that was sent ahead doesn't hear the signal itself.
  const timeUp = new Promise<never>((_, reject) => abort.signal.addEventListener('abort', reject))
  try {
    return await Promise.race([transfer(abort.signal), timeUp])
  } catch (error) {
    throw new HttpFailure(`${what}:fail ${abort.signal.aborted ? 'timeout' : (error as Error).message}`)
  } finally {
    clearTimeout(timer)
  }
}

const send = (url: string, init: RequestInit, timeout?: number) =>
  inTime(
    'request',
    async (signal): Promise<HttpAnswer> => {
      const request = new Request(url, { ...init, signal })
      const response = await transport(request)
      const data = parse(new URL(request.url).origin, await response.text())
      return { status: response.status, headers: Object.fromEntries(response.headers), data }
    },
    timeout,
  )

function parse(server: string, text: string): unknown {
  try {
    return parseAnswerFrom(server, text)
  } catch {
    return text
  }
}

/** Fields with an absent value are left out. */
export function toQuery(data: Record<string, unknown>) {
  const query = new URLSearchParams()
  for (const [key, value] of Object.entries(data)) {
    if (value !== undefined && value !== null)
      query.set(key, typeof value === 'object' ? JSON.stringify(value) : String(value))
  }
  return query.toString()
}

export function request({ url, method = 'GET', data, headers, timeout }: HttpRequest) {
  if (method !== 'GET') {
    const body = typeof data === 'string' ? data : JSON.stringify(data ?? {})
    return send(url, { method, body, headers: { 'Content-Type': 'application/json', ...headers } }, timeout)
  }
  const query = data && typeof data === 'object' ? toQuery(data as Record<string, unknown>) : ''
  return send(query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url, { headers }, timeout)
}

export async function upload({ url, filePath, name, formData = {}, headers, timeout }: HttpUpload) {
  const body = new FormData()
  for (const [key, value] of Object.entries(formData)) body.append(key, String(value))
  const file = await fetch(filePath)
    .then(answer => answer.blob())
    .catch(() => {
      throw new HttpFailure('uploadFile:fail file not found')
    })
  body.append(name, file, `file.${file.type.split('/')[1] ?? 'bin'}`)
  return send(url, { method: 'POST', body, headers }, timeout)
}

export const download = (url: string) =>
  inTime('download', async signal => {
    const response = await transport(new Request(url, { signal }))
    if (!response.ok) throw new Error(String(response.status))
    return response.blob()
  })

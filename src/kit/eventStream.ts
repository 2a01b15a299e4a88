import { EventSourceParserStream } from 'eventsource-parser/stream'
import { completeFiles } from '@/rules/answers'
import { HttpFailure, sendThrough } from './http'

/** The server has answered, but not with a stream. */
export class StreamRefusal extends Error {
  constructor(
    message: string,
    readonly status: number,
    readonly error_code?: string,
  ) {
    super(message)
  }
}

/** The answer had begun: the server has the question, but the rest of its answer didn't come. */
export class BrokenStream extends Error {}

/** Nobody waits longer for the next sign of life. */
const LONGEST_SILENCE = 60_000

interface StreamRequest {
  headers: Record<string, string>
  data: object
  /** Ends the stream, here or from outside. */
  abort: AbortController
}

/** Posts a record and gives the texts of the events with which the server answers, one by one. */
export async function* events(url: string, { headers, data, abort }: StreamRequest) {
  const { signal } = abort
  const ended = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(new HttpFailure('stream:fail cancel')))
  })
  // It may end while nobody waits for a step.
  ended.catch(() => undefined)

  async function inTime<Result>(step: Promise<Result>) {
    const timer = setTimeout(() => abort.abort(), LONGEST_SILENCE)
    try {
      return await Promise.race([step, ended])
    } finally {
      clearTimeout(timer)
    }
  }

  try {
    const answer = await inTime(
      sendThrough(
        new Request(url, {
          method: 'POST',
          headers: { 'Content-Type': 'application/json', ...headers },
          body: JSON.stringify(data),
          signal,
        }),
      ),
    )
    if (!answer.ok || !answer.body) {
      const refusal = (await inTime(answer.json()).catch(() => undefined)) as
        Partial<Record<'error_code' | 'error_msg', string>> | undefined
      throw new StreamRefusal(refusal?.error_msg ?? '', answer.status, refusal?.error_code)
    }
    const reader = answer.body
      .pipeThrough(new TextDecoderStream())
      .pipeThrough(new EventSourceParserStream())
      .getReader()
    for (;;) {
      const { done, value } = await inTime(reader.read()).catch(error => {
        throw new BrokenStream(String(error))
      })
      if (done) return
      yield completeFiles(value.data, new URL(url).origin)
    }
  } finally {
    // Also when nobody listens any more.
    abort.abort()
  }
}

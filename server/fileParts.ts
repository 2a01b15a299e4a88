import type { Call } from './frame'

/**
 * Answers with a film or a sound, or with the part of it that is asked for: phones fetch them part by part, move
 * through them that way, and play none that only comes whole.
 */
export function partOf(c: Call, file: Uint8Array<ArrayBuffer>, kind: Record<string, string>) {
  const headers = { ...kind, 'Accept-Ranges': 'bytes' }
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('Range') ?? '') ?? []
  if (!from && !to) return new Response(file, { headers })
  const last = file.length - 1
  // Without a beginning it is so many bytes at the end.
  const start = from ? Number(from) : Math.max(0, file.length - Number(to))
  const end = from && to ? Math.min(Number(to), last) : last
  const outside = { status: 416, headers: { ...headers, 'Content-Range': `bytes */${file.length}` } }
  if (start > end) return new Response(null, outside)
  const range = `bytes ${start}-${end}/${file.length}`
  return new Response(file.subarray(start, end + 1), { status: 206, headers: { ...headers, 'Content-Range': range } })
}

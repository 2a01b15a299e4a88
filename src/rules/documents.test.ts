/*
 * Gives documentKind small blobs and checks which kind it allows a file to be opened as. It looks
 * at the first bytes, then at the stated type, and at the name's ending only where that type says
 * nothing.
 */
import { expect, test } from 'vitest'
import { documentKind } from './documents'

// A zip type counts as saying nothing, so "plan.docx" is decided by its ending. "constructor"
// finds nothing because the endings are kept in a Map, which has no inherited keys.
test.each([
  ['application/pdf', 'report', 'application/pdf'],
  ['text/plain; charset=utf-8', 'report.txt', 'text/plain; charset=utf-8'],
  ['application/octet-stream', '体检报告.PDF', 'application/pdf'],
  ['application/force-download', 'photo.jpg', 'image/jpeg'],
  ['application/zip', 'plan.docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['application/msword', 'plan.doc', 'application/msword'],
  ['application/vnd.android.package-archive', 'report.pdf', undefined],
  ['application/octet-stream', 'app.apk', undefined],
  ['application/octet-stream', 'constructor', undefined],
  ['', 'app', undefined],
  ['text/html', 'report.pdf', undefined],
  ['image/svg+xml', 'report.pdf', undefined],
])('a file of the kind "%s" named %s is opened as %s', async (type, name, expected) => {
  expect(await documentKind(new Blob(['PK'], { type }), name)).toBe(expected)
})

test.each(['', 'application/octet-stream', 'application/x-pdf', 'application/pdf; charset=utf-8'])(
  'a PDF that its server calls "%s" is opened as one, whatever its address',
  async type => {
    // "download" has no ending that could help, so only the first five bytes, "%PDF-", can decide
    // here.
    expect(await documentKind(new Blob(['%PDF-1.7'], { type }), 'download')).toBe('application/pdf')
  },
)

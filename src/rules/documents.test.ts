import { expect, test } from 'vitest'
import { documentKind } from './documents'

test.each([
  ['application/pdf', 'report', 'application/pdf'],
  ['text/plain; charset=utf-8', 'report.txt', 'text/plain; charset=utf-8'],
  ['application/octet-stream', '体检报告.PDF', 'application/pdf'],
  ['application/msword', 'plan.doc', 'application/msword'],
  ['application/vnd.android.package-archive', 'report.pdf', undefined],
  ['application/octet-stream', 'app.apk', undefined],
  ['application/octet-stream', 'constructor', undefined],
  ['', 'app', undefined],
  ['text/html', 'report.pdf', undefined],
  ['image/svg+xml', 'report.pdf', undefined],
])('a file of the kind "%s" named %s is opened as %s', (type, name, expected) => {
  expect(documentKind(type, name)).toBe(expected)
})

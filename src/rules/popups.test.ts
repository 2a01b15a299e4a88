/*
 * Checks isDue at one fixed moment, each row overriding a popup whose window reaches an hour to
 * either side, and popupPosition for a listed and an unlisted route.
 */
import { expect, test } from 'vitest'
import type { PopupConfig } from '@/store'
import { isDue, popupPosition } from './popups'

/**
 * Ten in the morning local time, so NOW - HOUR is still the same calendar day and NOW - 12 * HOUR
 * is ten the evening before.
 */
const NOW = new Date(2026, 11, 22, 10).getTime()
const HOUR = 3_600_000
const popup = (more: Partial<PopupConfig>): PopupConfig => ({
  id: 1,
  cover: '',
  link: '',
  position: 1,
  condition: 1,
  expiration_start_time: NOW - HOUR,
  expiration_end_time: NOW + HOUR,
  ...more,
})

test.each([
  ['every time', { condition: 1, is_popup: 1, popup_time: NOW }, true],
  ['after its window', { expiration_end_time: NOW - 1 }, false],
  ['daily, shown today', { condition: 2, popup_time: NOW - HOUR }, false],
  ['daily, shown yesterday', { condition: 2, popup_time: NOW - 12 * HOUR, is_popup: 1 }, true],
  ['once, already shown', { condition: 3, is_popup: 1 }, false],
  ['once, never shown', { condition: 3 }, true],
])('a popup %s is due: %o', (_, more, due) => {
  expect(isDue(popup(more), NOW)).toBe(due)
})

test('a page without popups has position 0', () => {
  expect([popupPosition('shop/goods'), popupPosition('login/privacy')]).toEqual([2, 0])
})

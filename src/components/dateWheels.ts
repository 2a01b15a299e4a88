const UNITS: Record<string, string> = { year: '年', month: '月', day: '日' }

/** What the wheels of a date say: 2026年, 12月, 23日. */
export const withUnit = <Option extends { text?: string | number }>(type: string, option: Option) => ({
  ...option,
  text: `${option.text}${UNITS[type] ?? ''}`,
})

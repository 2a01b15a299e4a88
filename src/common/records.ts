/** An empty list is not empty, and neither is 0. */
export function isEmpty(value: unknown) {
  if (value === null || value === undefined || value === '' || value === false) return true
  return typeof value === 'object' && !Array.isArray(value) && Object.keys(value).length === 0
}

/** Takes the fields out of a form's record that hold nothing, before it is sent. */
export function deleteObj<T extends object>(record: T): T {
  for (const [key, value] of Object.entries(record)) {
    if (value === '' || value === undefined || value === null || (Array.isArray(value) && !value.length)) {
      delete record[key as keyof T]
    }
  }
  return record
}

/** A server's record with what it leaves out when it holds nothing. */
export const completed = <Row extends object>(row: Row, empty: Partial<NoInfer<Row>>): Row => ({ ...empty, ...row })

/** Links are written by anybody: what is no code stays as it is. */
export function decoded(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

export const trim = (value: unknown) => String(value ?? '').trim()

/** A record as it travels to another page: `url.toUrl('/health/clock/gorecord', { food: packRecord(food) })`. */
export const packRecord = (record: unknown) => encodeURIComponent(JSON.stringify(record))

/** Takes a record out of a page's query. Links are written by anybody: what is no record gives nothing. */
export function unpackRecord<T>(packed = ''): T | undefined {
  try {
    return JSON.parse(decoded(packed))
  } catch {
    return undefined
  }
}

const OFFICE = 'application/vnd.openxmlformats-officedocument'

/** What servers often hand out without its kind. */
const KINDS = new Map(
  Object.entries({
    pdf: 'application/pdf',
    txt: 'text/plain',
    doc: 'application/msword',
    xls: 'application/vnd.ms-excel',
    ppt: 'application/vnd.ms-powerpoint',
    docx: `${OFFICE}.wordprocessingml.document`,
    xlsx: `${OFFICE}.spreadsheetml.sheet`,
    pptx: `${OFFICE}.presentationml.presentation`,
  }),
)

/** What a browser shows without running anything of it. */
const HARMLESS = /^(text\/plain|image\/(png|jpeg|gif|webp)|(audio|video)\/.+)$/

/**
 * The kind as which a fetched file may be opened, and nothing where it isn't to be looked at: anybody can write a link
 * to it, and a phone installs an app package that is opened, as a browser runs a web page.
 */
export function documentKind(type: string, name: string) {
  const kind = type.split(';')[0]!.trim().toLowerCase()
  const isNamed = !kind || kind.endsWith('/octet-stream')
  if (isNamed) return KINDS.get(name.split('.').pop()!.toLowerCase())
  return HARMLESS.test(kind) || [...KINDS.values()].includes(kind) ? type : undefined
}

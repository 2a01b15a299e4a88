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
    jpg: 'image/jpeg',
    jpeg: 'image/jpeg',
    png: 'image/png',
    mp4: 'video/mp4',
  }),
)

/** What a browser shows without running anything of it. */
const HARMLESS = /^(text\/plain|image\/(png|jpeg|gif|webp)|(audio|video)\/.+)$/

/** What servers name who don't know, or only mean that it is to be saved. An office document is a packed folder. */
const SAYS_NOTHING = /^$|\/octet-stream$|download$|\/(x-)?zip(-compressed)?$/

/**
 * The kind as which a fetched file may be opened, and nothing where it isn't to be looked at: anybody can write a link
 * to it, and a phone installs an app package that is opened, as a browser runs a web page.
 */
export async function documentKind(file: Blob, name: string) {
  // Whatever its server calls it, and however it is named.
  if ((await file.slice(0, 5).text()) === '%PDF-') return KINDS.get('pdf')
  const kind = file.type.split(';')[0]!.trim().toLowerCase()
  if (SAYS_NOTHING.test(kind)) return KINDS.get(name.split('.').pop()!.toLowerCase())
  return HARMLESS.test(kind) || [...KINDS.values()].includes(kind) ? file.type : undefined
}

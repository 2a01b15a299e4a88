import { $config } from '@/config'
import { canLinkOpen } from '@/kit/pages'
import { decoded } from './records'

// Links are written by anybody: they lead nowhere by themselves.

/** The page of the app that a link names, if there is such a page. */
export function linkedPage(link = '') {
  const address = `/${decoded(link).replace(/^\/+/, '')}`
  return canLinkOpen(address) ? address : undefined
}

/** A web page that the app may show inside itself, or nothing. */
export function webAddress(address: string) {
  try {
    const url = new URL(/^[a-z][a-z\d+.-]*:/i.test(address) ? address : `https://${address}`)
    return url.protocol === 'http:' || url.protocol === 'https:' ? url : undefined
  } catch {
    return undefined
  }
}

const OWN_HOSTS = [$config.api.url, $config.webUrl.url].map(address => new URL(address).hostname)

/** Whether a web page is the maker's own. */
export const isOwnPage = (page: URL) => OWN_HOSTS.includes(page.hostname)

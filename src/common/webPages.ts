import { $config } from '@/config'

const OWN_HOSTS = [$config.api.url, $config.webUrl.url].map(address => new URL(address).hostname)

/** Whether a web page is the maker's own. */
export const isOwnPage = (page: URL) => OWN_HOSTS.includes(page.hostname)

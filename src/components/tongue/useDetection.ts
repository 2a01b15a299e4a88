/*
 * Leads a user into another mini program for tongue photos, past three gates in order: login, uses
 * left according to the server, and his own yes. A gate that stays shut ends the way there.
 */
import { getTongueCount } from '@/api/tongue'
import { alert } from '@/common/alert'
import { isTold } from '@/common/call'
import { url } from '@/common/jumps'
import { hasLogin } from '@/common/session'
import { $config } from '@/config'
import { showModal } from '@/kit/feedback'
import { knownUser, openMiniProgram } from '@/mixin/methods'

const NOTICE = '温馨提示'

/** Says what the server has refused, unless the user knows already. */
export function tellRefusal(refusal: unknown, title = NOTICE) {
  const content = (refusal as { error_msg?: string }).error_msg
  if (content && !isTold(refusal)) void alert.info({ title, content })
}

/** Leads into the maker's mini program, where the photos are taken. */
export async function startDetection() {
  if (!(await hasLogin())) return url.toUrl('/pages/login/login?isBack=true')
  let count
  try {
    count = await getTongueCount(true)
  } catch (refusal) {
    // Returns here so that a failed request isn't also reported as having no uses left.
    return tellRefusal(refusal)
  }
  if (!count?.is_can_use) return alert.info({ title: NOTICE, content: '您暂无可用次数' })
  if (!(await showModal({ title: NOTICE, content: '是否前往Molvi减脂小程序进行检测' }))) return
  const { id, username } = knownUser()
  // URLSearchParams escapes the name. An empty ticket is left out, as it would otherwise travel as
  // the text "undefined".
  const query = new URLSearchParams({
    user_id: String(id ?? ''),
    username: username || '游客',
    ...(count.ticket && { ticket: count.ticket }),
  })
  await openMiniProgram($config.miniProgram.id, `/subPackages/tongue/index?${query}`)
}

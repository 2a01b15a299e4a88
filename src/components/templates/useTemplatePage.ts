import { computed, ref, shallowRef, watch } from 'vue'
import { getTemplate, refreshTemplate, type HeaderData, type TemplateModule } from '@/api/templates'
import { alert } from '@/common/alert'
import { networkType } from '@/kit/network'
import { onShow, usePage } from '@/kit/pages'
import { rpxToPx } from '@/kit/units'
import { turns } from '@/composables/turns'
import { headerOpacity, refreshRequest, takeApart, withFreshContent, withoutBareRecords } from '@/rules/templates'
import { useStore } from '@/store'
import type { ApiResponse } from '@/store/services'

/** What the three screens share that the server's page editor makes: the home, the micro page and its tab form. */
export function useTemplatePage(options: {
  /** Said when there is no such template, or none that is published. */
  missing: string
  query?: { template_type: 2 }
  /** Runs as soon as the phone is online again, where the page did not come. */
  retry: () => void
}) {
  const store = useStore()
  const page = usePage()
  const list = shallowRef<TemplateModule[]>([])
  const header = shallowRef<TemplateModule<HeaderData>>()
  const footer = shallowRef<TemplateModule>()
  const buttons = shallowRef<NonNullable<TemplateModule['list']>>([])
  const isShowPage = ref(false)
  const error = shallowRef<Partial<ApiResponse>>()
  const curScrollTop = ref(0)
  const nextTurn = turns()
  /** As the server's template has them. */
  let modules: TemplateModule[] = []
  let lacksRecords = false

  /** Today's goods and articles. The page never waits for them, and asks again for those that didn't come. */
  async function refresh(isLatest: () => boolean) {
    const request = refreshRequest(modules)
    lacksRecords = false
    if (!request.length) return
    try {
      const answer = await refreshTemplate(request)
      if (isLatest()) list.value = withoutBareRecords(withFreshContent(modules, answer))
    } catch {
      if (!isLatest()) return
      lacksRecords = true
      list.value = withoutBareRecords(list.value)
    }
  }

  const refreshAgain = () => void (lacksRecords && refresh(nextTurn()))
  onShow(refreshAgain)

  /**
   * Resolves with whether the page stands; a later load makes an earlier one's answer void. `ready` runs when all is
   * known and nothing is drawn yet.
   */
  async function load(id: number | string, ready?: () => void) {
    const isLatest = nextTurn()
    error.value = undefined
    lacksRecords = false
    try {
      const template = await getTemplate(id, options.query)
      if (!isLatest()) return false
      if (!template?.content) {
        alert.message(options.missing)
        error.value = { error_msg: options.missing }
        return false
      }
      const parts = takeApart(template.content)
      list.value = modules = parts.list
      header.value = parts.header
      footer.value = parts.footer
      buttons.value = parts.buttons
      page.whiteStatusBar.value = parts.header?.data.style.navigationBarTextStyle === '#ffffff'
      ready?.()
      isShowPage.value = true
      void refresh(isLatest)
      return true
    } catch (reason) {
      if (isLatest()) error.value = reason as Partial<ApiResponse>
      return false
    }
  }

  watch(networkType, type => {
    if (type === 'none') return
    if (error.value) options.retry()
    else refreshAgain()
  })

  function follow(scrollTop: number) {
    curScrollTop.value = scrollTop
    store.setOpacity(headerOpacity(header.value, scrollTop, rpxToPx(200)))
  }

  return {
    list,
    header,
    footer,
    buttons,
    isShowPage,
    error,
    curScrollTop,
    pageBg: computed(() => header.value?.data.options.pageBgImg?.url ?? ''),
    pageBgColor: computed(() => header.value?.data.style.pageBgColor),
    load,
    follow,
    shareCard: () => {
      const { shareContent = '', shareCover } = header.value?.data.content ?? {}
      return { title: shareContent, imageUrl: shareCover?.[0]?.url ?? '' }
    },
    hide: () => {
      isShowPage.value = false
      header.value = undefined
    },
  }
}

export type TemplatePage = ReturnType<typeof useTemplatePage>

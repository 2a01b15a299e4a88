import { createPinia, defineStore, setActivePinia } from 'pinia'
import { markRaw } from 'vue'
import { openPage, replacePage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { parseAnswer } from '@/rules/answers'
import { globalData, personData } from './globalData'
import { services, type ApiResponse } from './services'

export const pinia = createPinia()
// Services use the store before the app object exists.
setActivePinia(pinia)

export interface LoginStatus {
  /** 1 while somebody is logged in. */
  is_user?: number
  is_auth?: number
  is_bind?: number
  user_id?: number
  openid?: string
  session_key?: string
  is_can_auth_login?: number
  is_need_perfect_info?: number
}

export interface Theme {
  /** The accent colour of every screen. */
  button_color?: string
  tag_color?: string
  price_color?: string
  c_base_setting_login_logo?: string
  [field: string]: any
}

export interface User {
  id: number
  phone?: string
  level_id?: number
  username?: string
  headimg?: string
  [field: string]: any
}

export interface PopupConfig {
  id: number
  cover: string
  link: string
  position: number
  /** 2 at most once a day, 3 only once, any other value every time. */
  condition: number
  is_popup?: number | boolean
  /** Milliseconds, as are the two ends of the window. */
  popup_time?: number
  expiration_start_time: number
  expiration_end_time: number
}

export interface Region {
  n: string
  v: number
  /** Of districts alone. */
  area_id?: number
  c?: Region[]
}

interface WaitDeal {
  coupon?: unknown
  order?: unknown
  up_msg?: string
  up_a?: unknown
  up_level?: number
}

interface WaitDealOptions {
  /** Ask even when a notice was opened in this run. */
  flag?: boolean
  /** Show the spinner, and put the notice in the current page's place. */
  loading?: boolean
  /** Runs whenever no notice was opened. */
  callback?: () => void
  /** Opens the notice when its time has come, in place of at once. */
  whenFree?: (open: () => Promise<unknown>) => void
}

/** What belongs to the person who is logged in; a logout takes it all away. */
const userState = () => ({
  status: {} as LoginStatus,
  cartNum: 0,
  shopInfo: {} as Partial<User>,
  authUserInfo: {} as Partial<User>,
  popup_img: [] as PopupConfig[],
  chatTips: '',
  /** An upgrade notice was opened in this run. */
  ispreview: false,
  hasWaitdeal: false,
  waitObj: {} as WaitDeal,
  /** A feed item was changed on its own page; the home's feed takes the change over and lowers the flag. */
  upDateIndexInfo: false,
  /** An order was paid; its page loads it again and lowers the flag. */
  isRefresh: false,
  current_handle_sku: {} as Record<string, any>,
  isChangeBody: false,
  isChangeRecord: false,
})

/** What the phone keeps of him. */
const PERSON_KEYS = ['user_id', 'phone', 'level', 'userInfo', 'chatInfo', 'examination_results']

/**
 * The app-wide state of one run. The names of its members are fixed, misspelt ones too, and stay whether something here
 * reads them or not.
 */
export const useStore = defineStore('app', {
  state: () => ({
    ...userState(),
    logins: 1,
    /** What the store calls its points. */
    integral_name: '',
    renovationData: (storedTheme() ?? {}) as Theme,
    area: [] as Region[],
    loadingNum: 0,
    onRequest: false,
    /**
     * How often the body data and the check-ins have changed. Several screens follow each change and lower its flag
     * when their own load ends; by the flag alone a change in between would be lost.
     */
    bodyChanges: 0,
    recordChanges: 0,
    opacity: 0,
    scrollViewZIndex: 1,
    hoverBtn: {} as { link?: string; cover?: string; is_show?: number },
    isShowWxLogin: false,
    bottom_tabbar: [] as unknown[],
    shop_code: '',
    tipsDot: 0,
    accountType: '',
    distribution_bottom_tabbar: [] as unknown[],
    enterprise_id: '',
    tabbarList: [] as unknown[],
  }),

  getters: {
    /**
     * Another number for each login, 0 while nobody is logged in. Whoever holds something of a person watches this:
     * when the next one logs in at once, `is_user` is 1 before and after.
     */
    login: state => (state.status.is_user ? state.logins : 0),
    themeInfo: state => state.renovationData,
    cartGoodsNum: state => state.cartNum,
    curUserStatus: state => state.status,
  },

  actions: {
    /** The same record may come again, changed in place: a copy lets those who watch it hear that. */
    GET_STATUS(status: LoginStatus) {
      this.status = { ...status }
    },
    setIsShowWxLogin(shown: boolean) {
      this.isShowWxLogin = shown
    },
    SET_HORVER_BTN(button: { link?: string; cover?: string; is_show?: number }) {
      this.hoverBtn = button
    },
    SET_CHAT_TIPS(text: string) {
      this.chatTips = text
    },
    setScrollBiewZIndex(zIndex: number) {
      this.scrollViewZIndex = zIndex
    },
    /** Without a count the server is asked for it. */
    setCartNum(count?: number) {
      if (count === undefined) this.GET_CART_NUM()
      else this.cartNum = count
    },
    setOpacity(opacity: number) {
      this.opacity = opacity
    },
    changeBodyData(changed: boolean) {
      this.isChangeBody = changed
      if (changed) this.bodyChanges++
    },
    changeRecordData(changed: boolean) {
      this.isChangeRecord = changed
      if (changed) this.recordChanges++
    },
    /** Sets `upDateIndexInfo`: a field and an action can't share a name. */
    changeIndexInfo(changed: boolean) {
      this.upDateIndexInfo = changed
    },
    SET_REFRESH(isRefresh: boolean) {
      this.isRefresh = isRefresh
    },
    setCurrentHandleSku(sku: Record<string, any>) {
      this.current_handle_sku = sku
    },
    setTabbarList(list: unknown[]) {
      this.tabbarList = list
    },
    GET_ENTERPRISE(id: string) {
      this.enterprise_id = id
    },
    GET_AREA(area: Region[]) {
      this.area = markRaw(area)
    },
    SET_LOADING_NUM(depth: number) {
      this.loadingNum = depth
    },
    SET_REQUEST_STATUS(shown: boolean) {
      this.onRequest = shown
    },
    GET_INTEGRAL_NAME(name: string) {
      this.integral_name = name
    },
    SET_SHOP_INFO(user: Partial<User>) {
      this.shopInfo = user
    },
    SET_PAGE_POPUP_LIST(list: PopupConfig[]) {
      this.popup_img = list
    },
    setAuthUserInfo(user?: Partial<User>) {
      storage.set('userInfo', JSON.stringify(user ?? {}))
      this.authUserInfo = user ?? {}
    },
    /** Only on the server's word: without an answer the person stays who he was. */
    forgetUser() {
      // What a guest has searched for stays, also into his login, and so does who he is to the messaging platform.
      if (this.status.is_user || Number(storage.get('user_id'))) {
        for (const key of ['historyList', 'openid', 'session_key']) storage.remove(key)
      }
      this.$patch(state => Object.assign(state, userState(), { logins: state.logins + 1 }))
      Object.assign(globalData, personData())
      for (const key of PERSON_KEYS) storage.remove(key)
    },

    GET_CART_NUM() {
      services.ajax({
        url: '/api/shop/cart/num',
        checkLogin: true,
        wantsRecord: true,
        successFun: ({ data }: ApiResponse) => this.setCartNum(data?.shopcart_count ?? 0),
        errorFun: showError,
      })
    },

    GET_RENOVATION() {
      const shopCode = storage.get('shop_code')
      services.ajax({
        url: '/api/get/renovation',
        headers: shopCode ? { 'X-ISSHOP': shopCode } : {},
        wantsRecord: true,
        successFun: ({ data }: ApiResponse<Theme>) => {
          // The user may have entered or left a shop by now, whose own front is on its way.
          if (shopCode !== storage.get('shop_code')) return
          this.renovationData = data ?? {}
          if (data) storage.set('theme-info', JSON.stringify(data))
        },
        errorFun: showError,
      })
    },

    /** The tree of all regions; it is fetched once in a run. */
    async getArea() {
      if (this.area.length) return this.area
      const script = await new Promise((resolve, reject) => {
        services.ajax({
          url: '/api/areajs',
          isLoading: true,
          successFun: resolve,
          errorFun: showError,
          // After a success this comes too late to matter.
          completeFun: reject,
        })
      })
      this.GET_AREA(parseRegions(script))
      return this.area
    },

    getPagePopupList() {
      if (this.popup_img.length) return Promise.resolve(this.popup_img)
      return new Promise<PopupConfig[]>(resolve => {
        services.ajax({
          url: '/api/popup/config/list',
          checkLogin: true,
          successFun: ({ list = [] }: ApiResponse<never, PopupConfig[]>) => {
            this.SET_PAGE_POPUP_LIST(list)
            resolve(this.popup_img)
          },
          completeFun: () => resolve([]),
        })
      })
    },

    /** Asks whether an upgrade notice is due and opens it. After a payment `callback` leads the way back. */
    GET_WAITDEAL_STATUS({ flag, loading, callback, whenFree = open => void open() }: WaitDealOptions = {}) {
      if (this.ispreview && !flag) return
      const { login } = this
      let isDue = false
      services.ajax({
        url: '/api/supplier/waitdeal',
        isLoading: loading,
        successFun: ({ data = {} }: ApiResponse<WaitDeal>) => {
          this.hasWaitdeal = Boolean(data.coupon || data.order)
          this.waitObj = data
          storage.set('up_msg', data.up_msg)
          if (!data.up_a) return
          isDue = true
          const notice = `/subPackages/upTips/upAB?type=${Number(data.up_level) === 5 ? 1 : 2}`
          whenFree(async () => {
            // It may have waited past a logout, or for another one's notice.
            if (login !== this.login || (this.ispreview && !flag)) return
            const opened = loading ? replacePage(notice) : openPage(notice)
            await opened.then(() => (this.ispreview = true), callback)
          })
        },
        errorFun: showError,
        // On every way out: a pay page that stayed open would invite a second payment.
        completeFun: () => {
          if (!isDue) callback?.()
        },
      })
    },

    GET_CHAT_TIPS({ code }: { code: string }) {
      lastTipCode = code
      services.ajax({
        url: '/api/query-companion-assistant-message',
        ajaxData: { code },
        successFun: ({ data }: ApiResponse<{ text: string }>) => {
          // The user may look at another tab by now.
          if (code === lastTipCode) this.chatTips = data?.text ?? ''
        },
        errorFun: showError,
      })
    },
  },
})

let lastTipCode = ''

function showError(body: ApiResponse) {
  services.alert.error(body.error_msg)
}

function storedTheme(): Theme | undefined {
  try {
    return JSON.parse(storage.get('theme-info'))
  } catch {
    return undefined
  }
}

/** The answer is a script that assigns an array, not JSON. */
export function parseRegions(script: unknown): Region[] {
  if (Array.isArray(script)) return script
  const text = String(script)
  return parseAnswer(text.slice(text.indexOf('['), text.indexOf('];') + 1))
}

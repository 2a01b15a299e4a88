import { reactive } from 'vue'
import type { SystemInfo } from '@/kit/device'

/** What belongs to the person who is logged in. */
export const personData = () => ({
  /** The scale's last locked reading, for the result page. */
  lastData: {} as Record<string, any>,
  /** Badges that were earned but not yet shown. */
  newBadges: [] as { title: string; style: string }[],
  curRecord: undefined as Record<string, any> | undefined,
  /** Food or sport on its way to the page of its day. */
  chosenBatch: undefined as Record<string, any> | undefined,
  /** The part of the body with which the tape's page is to go on. */
  chosenPart: undefined as string | undefined,
  /** He wants no coaches to be recommended to him. */
  hideTj: false,
  shareBgImg: undefined as string | undefined,
  elevenEventDetail: undefined as Record<string, any> | undefined,
})

/**
 * App-wide values of one run that pages read and set directly. Their names are fixed and stay, whether something here
 * reads them or not.
 */
export const globalData = reactive({
  systemInfo: {} as Partial<SystemInfo>,
  curPlatform: '' as '' | 'android' | 'ios',
  supportSkyline: true,
  /** The box in the middle of a title bar, in px. */
  rect: { top: 0, height: 32, left: 0 },
  pushCid: '',
  /** The cleaned query of the last show; sent along with a login or registration. */
  launchParams: {} as Record<string, string>,
  /** Launch scenes that count as a scanned code. */
  codeSceneList: [1011, 1012, 1013, 1025, 1031, 1032, 1047, 1048, 1049, 1072, 1124, 1125, 1126, 1150],
  /** The tab that the entry page is asked to show. */
  navIndex: 'shopIndex',
  isShowPagePopup: false,
  isHandleLogin: false,
  isShowLogoutModal: true,
  isIssuedynamicCircle: false,
  isIssuelosefatStory: false,
  /** The chosen scale. */
  selmac: {} as Record<string, any>,
  user_id_code: undefined as string | undefined,
  app_user_id: undefined as string | undefined,
  ...personData(),
})

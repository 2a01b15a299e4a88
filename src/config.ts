/**
 * The app's settings, with values that work beside the stand-in server. A real deployment sets them when it builds, from
 * the environment or from the file `.env.phone`: VITE_API_URL=https://… VITE_MINI_PROGRAM_ID=…
 */
const env = import.meta.env as Record<string, string | undefined>

/** Without a slash at its end: paths are put behind addresses. */
const setting = (name: string, standIn: string) => (env[`VITE_${name}`] || standIn).replace(/\/+$/, '')

// Without a server of its own the app talks to the one that it came from.
const server = setting('API_URL', globalThis.location?.origin ?? 'http://localhost')

/** Folder of the maker's pictures; screens append paths such as "static/images/common/nodata_1.png". */
const pictures = setting('PICTURE_URL', `${server}/files`)

export const $config = {
  api: { url: server },
  /** The web pages of the same maker. */
  webUrl: { url: setting('WEB_URL', server) },
  /** The chat host's socket. */
  webChat: { url: setting('CHAT_SOCKET_URL', server.replace(/^http/, 'ws')) },

  /** The service that reads texts aloud. */
  speech: { url: setting('SPEECH_SOCKET_URL', `${server.replace(/^http/, 'ws')}/ws/v1`) },

  /** Pictures that screens name by path, in the folders that the servers use. */
  ossApi: `${pictures}/tervana/minitapp/images/`,
  iconApi: `${pictures}/tervana/miniappIcon/`,
  defaultHeadimg: setting('DEFAULT_AVATAR_URL', `${pictures}/tervana/miniappIcon/static/images/common/headimg.png`),
  /** The folder of the scenes that screens name. The app brings them itself: they lie in `public`. */
  drawings: '/drawings/',
  /** Stands for the photo vote where one of its entries is shared. */
  votePicture: setting('VOTE_PICTURE_URL', `${pictures}/static/zuveroz/popup.png`),
  /** Stands for every coupon among the goods that cost points. */
  couponPicture: setting(
    'COUPON_PICTURE_URL',
    `${pictures}/still/coupon-tickets.svg?ground=peach&beside=coin&size=688x688`,
  ),
  /** Stands above its ranking. */
  voteTitle: setting('VOTE_TITLE_URL', `${pictures}/static/zuveroz/title.png`),
  /** Behind the posters of one's body data. */
  posterBackground: setting('POSTER_BACKGROUND_URL', `${pictures}/poster/background.svg`),
  /** The folder of the posters' samples. */
  posterSamples: `${setting('POSTER_SAMPLE_URL', `${pictures}/poster`)}/`,
  /** Behind the card that one sends to whoever shall pay. */
  payBackground: setting('PAY_BACKGROUND_URL', `${pictures}/poster/pay.svg`),
  /** The font of the large figures. */
  fontUrl: setting('FONT_URL', `${pictures}/static/DIN-Bold.woff`),

  /** The mini program that shared cards open, and the web page for those who can't open it. */
  miniProgram: {
    id: setting('MINI_PROGRAM_ID', 'gh_000000000000'),
    webUrl: setting('MINI_PROGRAM_WEB_URL', server),
  },
  /** The live player inside it. */
  livePlayerId: setting('LIVE_PLAYER_ID', 'wx0000000000000001'),
  /** Who answers for goods that are given back or exchanged. */
  afterSaleSellerName: setting('AFTER_SALE_SELLER_NAME', '官方商城'),
  /** Whom people call when the app can't help them. */
  servicePhone: setting('SERVICE_PHONE', '400-000-0000'),
  /** The mini program in which distributors work. */
  distributorProgramId: setting('DISTRIBUTOR_PROGRAM_ID', 'gh_000000000001'),
  /** The customer-service chat of the messaging platform. */
  customerService: {
    corpid: setting('CUSTOMER_SERVICE_CORP_ID', 'ww0000000000000000'),
    url: setting('CUSTOMER_SERVICE_URL', `${server}/chat/service`),
  },

  /**
   * The service that turns a reading of the scale into body indicators. Key and secret stay on the server, which
   * hands out tokens; they are set here only for a deployment whose server doesn't.
   */
  bodyData: {
    url: setting('BODY_DATA_URL', `${server}/body-data`),
    appKey: setting('BODY_DATA_KEY', ''),
    appSecret: setting('BODY_DATA_SECRET', ''),
  },
}

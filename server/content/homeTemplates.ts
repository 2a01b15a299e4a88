/*
 * Builds the pages of the app as lists of modules, in the order in which they stand on the page.
 * The small builders nest: a link goes into an entry, a slide or a tab, these go into the content
 * of a module, and the module gets its key from a counter that all pages share. TEMPLATES holds
 * functions instead of finished lists, so each call builds a page afresh with new keys. Links to
 * the micropage path carry an id that has to be a key of TEMPLATES, or they lead to no page built
 * here.
 */
import type { FooterItem, ModuleData, ModuleStyle, TemplateLink, TemplateModule } from '../../src/api/templates'
import { banner, icon, picture, saying, type Ground } from '../pictureAddress'

// What a shop keeper arranged in the page editor. Lengths are pixels of its canvas, 375 wide.

/** The `dataType` of a module that shows articles by their ids. */
export const ARTICLES = 3
/** And one that shows goods. */
const GOODS = 2

/**
 * Shared by all pages and never reset, so no two modules get the same key while the process runs.
 * If home is built first, its keys run from header-1 to footer-9, and building it again starts at
 * header-10. A key therefore can't serve to find a module again in a later build.
 */
let lastKey = 0

/**
 * Fills in empty content, options and style, so that a module which passes only a style, such as
 * the clock, still has all three. The spread replaces whole fields and doesn't merge them: whoever
 * passes a style must give all of it, which is why callers spread card into theirs. Further
 * fields, such as other, pass through unchanged.
 */
const module = (moduleName: string, data: Partial<ModuleData>, dataType?: number): TemplateModule => ({
  key: `${moduleName}-${++lastKey}`,
  moduleName,
  dataType,
  data: { content: [], options: {}, style: {}, ...data },
})

/**
 * Turns the query into a list of pairs: { id: 12 } becomes [{ key: 'id', value: 12 }], and numbers
 * stay numbers. What is in more comes last and can replace even type or path. A link that needs
 * isLogin but no query has to pass {} in between.
 */
const to = (
  path: string,
  query: Record<string, string | number> = {},
  more: Partial<TemplateLink> = {},
): TemplateLink => ({
  type: 1,
  path,
  form: Object.entries(query).map(([key, value]) => ({ key, value })),
  ...more,
})

/** A white card with the page's usual distances. */
const card: ModuleStyle = {
  px: 12,
  py: 6,
  ptRadius: 12,
  pbRadius: 12,
  contentColor: '#ffffff',
  contentOpacity: 1,
  contentPx: 12,
  contentPy: 14,
  imgTR: 0,
  imgBR: 0,
}

/**
 * Headings, entries and the header's text take this one.
 */
const INK = '#1f2937'
/**
 * For what stands back: subheadings, placeholders and the tabs that aren't chosen.
 */
const QUIET = '#6b7280'
/**
 * Marks the chosen tab, and colours the loudspeaker and the arrow to the top. It is handed to icon
 * as well as to the text, so a tab's picture and its label change together.
 */
const ACCENT = '#087f63'

/**
 * The title is also the key, so two entries of one row must not share a title. The picture carries
 * no words; the title has to be shown beside it.
 */
const entry = (title: string, emoji: string, ground: Ground, link: TemplateLink) => ({
  key: title,
  title,
  img: { url: picture(emoji, ground, [184, 184]) },
  link,
})

/**
 * Unlike an entry, the title is drawn into the picture itself by saying, so a new title means a
 * new picture address. The size is left to the caller because the tasks on the home page differ in
 * shape. There is no link; pages that want one spread the result and add it.
 */
const task = (title: string, emoji: string, ground: Ground, size: [width: number, height: number]) => ({
  key: title,
  title,
  img: { url: saying(title, emoji, ground, size) },
})

/**
 * In each call here row equals the number of entries, so one module fills one row; when you add an
 * entry, raise row with it or start another navigation. The rounding must follow the spread of
 * card, which would otherwise set it back to 0.
 */
const navigation = (row: number, entries: ReturnType<typeof entry>[]) =>
  module('nav_bar', { content: entries, options: { row }, style: { ...card, color: INK, imgTR: 14, imgBR: 14 } })

/**
 * What can be read on the banner are the lines and the button; the title is only key and name. The
 * colors are two hex values without their #, joined by a hyphen, as in '087f63-2fae8e'.
 */
const slide = (title: string, emoji: string, lines: string[], button: string, colors: string, link: TemplateLink) => ({
  key: title,
  title,
  img: { url: banner(emoji, lines, { button, colors }) },
  link,
})

/**
 * With 12 left free at either side of the canvas, a slide is 351 wide and 148 high. The dots'
 * radius is half their width, which keeps them round; change the two together.
 */
const carousel = (slides: ReturnType<typeof slide>[]) =>
  module('swiper', {
    content: slides,
    options: { autoPlay: true, interval: 4, loop: true, dotDirection: 'center' },
    style: {
      px: 12,
      py: 6,
      height: 148,
      borderRadius: 14,
      dotWidth: 8,
      dotMx: 3,
      dotBorderRadius: 4,
      dotColor: 'rgba(255,255,255,0.5)',
      dotActiveColor: '#ffffff',
      dotContainerPx: 12,
    },
  })

/**
 * Whatever more contains replaces the whole field of that name. Home passes its own options and
 * style, so it has to repeat the page's background there, but it keeps the title and the share
 * texts because it passes no content. Its search is added as a further field. The cast stops the
 * compiler from reporting unknown fields in this literal, so check the spelling of new ones by
 * hand.
 */
const header = (title: string, more: Partial<ModuleData> & { search?: object } = {}) =>
  module('header', {
    content: {
      title,
      bgImg: { url: '' },
      shareContent: 'Molvi减脂：看得见的变化',
      shareCover: [{ url: '/files/logo.svg' }],
    },
    options: { type: 1, showType: 2, pageBgImg: { url: '/files/dawn.svg' } },
    style: {
      bgColor: '#ffffff',
      fontSize: 17,
      color: INK,
      pl: 12,
      pageBgColor: '#f5f5f5',
      navigationBarTextStyle: '#000000',
    },
    ...more,
  } as Partial<ModuleData>)

/**
 * All tabs link to the same path; only navIndex and navTitle tell them apart, and navIndex is the
 * key too, so it must be unique in the footer. The drawing is a bare name from which two icons are
 * made: 'bag-2' asks for 'bag-2-linear' at rest and 'bag-2-bold' when chosen, so both have to
 * exist.
 */
const tab = (text: string, drawing: string, navIndex: string): FooterItem => ({
  key: navIndex,
  text,
  icon: { url: icon(`${drawing}-linear`, QUIET) },
  activeIcon: { url: icon(`${drawing}-bold`, ACCENT) },
  color: QUIET,
  activeColor: ACCENT,
  link: { type: 99, path: '/pages/index/index', navIndex, navTitle: text },
})

/**
 * The four task pictures are sized to fit together: two small ones of 352 are about as wide as one
 * of 702, and twice 376 is about the 750 of the tall one. Change one size and the others have to
 * follow. The floating button is written out without module because it carries a list instead of
 * data; its key is fixed and stays the same in every build, unlike those of its neighbours.
 */
const home = () => [
  header('Molvi减脂', {
    options: { type: 2, showType: 2, pageBgImg: { url: '/files/dawn.svg' } },
    style: {
      bgColor: '#e4f4ee',
      fontSize: 14,
      color: INK,
      pl: 12,
      iconPr: 10,
      pageBgColor: '#f5f5f5',
      navigationBarTextStyle: '#000000',
    },
    search: {
      isShowPrefixIcon: true,
      prefixIcon: { url: '/files/wordmark.svg' },
      prefixLink: to('/pages/micropage/micropage', { id: 12 }),
      placeholder: '搜索商品、食谱、文章',
      borderRadius: 17,
      bgColor: '#ffffff',
      opacity: 1,
      color: QUIET,
      textAlign: 'left',
    },
  }),
  carousel([
    slide(
      '20天减脂方案',
      'green-salad',
      ['20天减脂方案', '每天只做一点点'],
      '去看看',
      '087f63-2fae8e',
      to('/pages/micropage/micropage', { id: 12 }),
    ),
    slide(
      '早晨上秤',
      'body-fat-scale',
      ['早晨空腹上秤', '看见真实的变化'],
      '去上秤',
      '2f6fb0-5ba4e0',
      to('/pages/health-manage/health-manage'),
    ),
    slide(
      '轻食专区',
      'bento-box',
      ['一周轻食不重样', '吃饱也能瘦'],
      '去挑选',
      'b45309-f0a54a',
      to('/pages/micropage/micropage', { id: 13 }),
    ),
  ]),
  module('health', {
    options: {},
    style: { ...card, contentPx: 16, contentPy: 16 },
  }),
  navigation(5, [
    entry('体脂营', 'beating-heart', 'rose', to('/bodyFat/camp/list')),
    entry('食物库', 'bowl-with-spoon', 'sand', to('/health/larder/larder')),
    entry('必学课', 'open-book', 'sky', to('/bodyFat/mustLearn/list')),
    entry('积分', 'coin', 'lemon', to('/integral/integral/part', {}, { isLogin: true })),
    entry('小测验', 'memo', 'lilac', to('/bodyFat/evaluation/index', { questionnaire_id: 1 })),
  ]),
  navigation(5, [
    entry('直播', 'television', 'rose', to('/subPackages/live/live-list')),
    entry('秒杀', 'high-voltage', 'peach', to('/subPackages/activity/spike', { id: 0 })),
    entry('文章', 'newspaper', 'sky', to('/articleList/articleList')),
    entry('大赛', 'trophy', 'lemon', to('/subPackages/contest/index')),
    entry('全部活动', 'party-popper', 'lilac', to('/pages/micropage/micropage', { id: 14 })),
  ]),
  module('message_swiper', {
    content: { img: { url: icon('volume-loud-bold', ACCENT) }, link: to('/shop/msglist') },
    options: { source: 3, autoPlay: true, interval: 4, direction: 'vertical', isShowIcon: true, position: 'left' },
    style: { px: 12, py: 6, borderRadius: 12, contentColor: '#ffffff', contentOpacity: 1, color: INK },
  }),
  module('multi_image', {
    content: [
      task('多吃蔬菜', 'avocado', 'mint', [702, 750]),
      task('动二十分钟', 'person-in-lotus-position', 'lilac', [702, 376]),
      task('喝八杯水', 'droplet', 'sky', [352, 376]),
      task('早点睡', 'sleeping-face', 'lemon', [352, 376]),
    ],
    options: { row: -1, mainHeading: '今天做什么', subHeading: '四件小事就够了' },
    style: { ...card, contentPx: 0, contentPy: 0, mainColor: INK, subColor: QUIET },
  }),
  module(
    'multiline',
    {
      content: [{ id: 1 }, { id: 2 }, { id: 3 }],
      options: {
        source: 2,
        mainHeading: '读一读',
        subHeading: '营养师写的短文',
        showMoreBtn: true,
        showFields: ['author', 'click_num'],
      },
      other: { parent_id: 1, child_id: 11 },
      style: { ...card, mainColor: INK, subColor: QUIET },
    },
    ARTICLES,
  ),
  module('footer', {
    content: [
      tab('发现', 'home-smile', 'index'),
      tab('健康', 'heart-pulse', 'healthManage'),
      tab('商城', 'bag-2', 'shopIndex'),
      tab('消息', 'chat-round-dots', 'chat'),
      tab('我的', 'user-rounded', 'personal'),
    ],
    style: { imgTR: 0, imgBR: 0 },
  }),
  {
    key: 'floating',
    moduleName: 'hover_button',
    list: [
      {
        key: 'top',
        data: {
          content: [],
          options: { type: 4, icon: { url: icon('arrow-up-linear', ACCENT, 'round') }, top: 600 },
          // Above the pen, at the edge where no heading begins.
          style: { right: 12, bottom: 92, opacity: 1, imgTR: 14, imgBR: 14 },
        },
      },
    ],
  },
]

/**
 * The two zones of the image are placed by hand over a picture asked for at 702 by 440, twice the
 * 351 by 220 that fit between the margins. The first reaches from 28 to 178 and the second from
 * 198 to 348, so both end inside the 351, with 20 between them. The multiline here names no
 * articles and has no dataType; it gives source 1 and the ids under other, where home lists its
 * articles one by one.
 */
const firstSteps = () => [
  header('减脂入门'),
  module('search', {
    content: { placeholder: '找食谱、找文章' },
    options: {},
    style: {
      px: 12,
      py: 6,
      borderRadius: 18,
      contentColor: '#ffffff',
      contentOpacity: 1,
      color: QUIET,
      textAlign: 'left',
    },
  }),
  module('blanks', {
    content: { text: '先从三件小事开始' },
    options: { align: 'center', justify: 'flex-start' },
    style: { height: 52, px: 16, fontSize: 20, color: INK },
  }),
  navigation(3, [
    entry('每天上秤', 'body-fat-scale', 'sky', to('/pages/health-manage/health-manage')),
    entry('记录三餐', 'bento-box', 'sand', to('/health/clock/record', {}, { isLogin: true })),
    entry('多走几步', 'running-shoe', 'mint', to('/health/clock/sportList')),
  ]),
  module('clock', { style: { px: 12, py: 6 } }),
  module('image_zone', {
    content: [
      {
        x: 28,
        y: 60,
        width: 150,
        height: 110,
        title: '吃什么',
        showTitle: true,
        showDot: true,
        link: to('/health/larder/larder'),
      },
      {
        x: 198,
        y: 60,
        width: 150,
        height: 110,
        title: '怎么动',
        showTitle: true,
        showDot: true,
        link: to('/health/clock/sportList'),
      },
    ],
    options: { bgImg: { url: picture('carrot', 'peach', [702, 440]) } },
    style: { px: 12, py: 6, imgTR: 12, imgBR: 12 },
  }),
  module('polyline', { style: { px: 24, py: 10, lineSize: 1, lineStyle: 'dashed', lineColor: '#d1d5db' } }),
  module('multiline', {
    options: { source: 1, row: 3, mainHeading: '新手常问', showFields: ['click_num'] },
    other: { parent_id: 1, child_id: 12 },
    style: { ...card, mainColor: INK, subColor: QUIET },
  }),
  navigation(4, [
    entry('完善资料', 'identification-card', 'mint', to('/login/complete_info', {}, { isLogin: true })),
    entry('填写邀请人', 'handshake', 'lemon', to('/attestation/index', {}, { isLogin: true })),
    entry('订单实名', 'passport-control', 'sky', to('/attestation/realname', {}, { isLogin: true })),
    entry('用户反馈', 'love-letter', 'rose', to('/service/feedback')),
  ]),
]

/**
 * In the first module a title does double duty: it is drawn into the picture and sent as the
 * search word, so renaming 蓝莓 also changes what a tap looks for. The rows are plain string arrays,
 * hence the cast to Ground, and a misspelt ground isn't caught by the compiler. The goods are
 * chosen by id alone; the subheading promises less than a hundred kilocalories, and nothing checks
 * that, so look at the goods before you change the ids.
 */
const lightFood = () => [
  header('轻食专区'),
  module('multi_image', {
    content: [
      ['全麦欧包', 'bread', 'sand'],
      ['果蔬汁', 'cup-with-straw', 'rose'],
      ['牛油果', 'avocado', 'mint'],
      ['鲜鸡蛋', 'egg', 'lemon'],
      ['蓝莓', 'blueberries', 'lilac'],
      ['沙拉菜', 'green-salad', 'peach'],
    ].map(([title, emoji, ground]) => ({
      ...task(title!, emoji!, ground as Ground, [340, 340]),
      link: to('/shop/search', { search: title! }),
    })),
    options: { row: 2, mainHeading: '吃得轻一点', subHeading: '每周三上新' },
    style: {
      ...card,
      imgPx: 4,
      imgPy: 4,
      contentPx: 8,
      contentPy: 8,
      imgTR: 12,
      imgBR: 12,
      mainColor: INK,
      subColor: QUIET,
    },
  }),
  navigation(4, [
    entry('食品', 'bento-box', 'sand', to('/shop/classilyscreen', { goods_cat_id_first: 1, title: '食品' })),
    entry('健康器具', 'body-fat-scale', 'sky', to('/shop/classilyscreen', { title: '健康器具', name: '秤' })),
    entry('我的关注', 'red-heart', 'rose', to('/service/my_collect', { active: 1 }, { isLogin: true })),
    entry('逛商城', 'shopping-bags', 'mint', to('/pages/shop/index')),
  ]),
  navigation(2, [
    entry('好友拼团', 'handshake', 'lemon', to('/group/index', { id: 1 })),
    entry('邻里团购', 'houses', 'peach', to('/service/group_work/details', { id: 1 })),
  ]),
  module(
    'raster_slide',
    {
      content: [19, 30, 32, 14, 60].map(id => ({ id })),
      options: {
        mainHeading: '嘴馋的时候',
        subHeading: '都在一百千卡以内',
        headerImg: { url: '' },
        showFields: ['name', 'cost_price', 'market_price'],
      },
      style: { ...card, contentPy: 8, imgTR: 8, imgBR: 8, mainColor: INK, subColor: QUIET },
    },
    GOODS,
  ),
  module(
    'goods_group',
    {
      content: [4, 2, 46, 7].map(id => ({ id })),
      options: {
        row: 2,
        mainHeading: '这周卖得最好',
        subHeading: '不用离开就能加购',
        showFields: ['name', 'intro', 'cost_price', 'btn'],
      },
      style: { ...card, contentPx: 8, contentPy: 12, imgTR: 8, imgBR: 8, mainColor: INK, subColor: QUIET },
    },
    GOODS,
  ),
  navigation(2, [
    entry('省钱专区', 'money-bag', 'peach', to('/pages/micropage/micropage', { id: 15 })),
    entry(
      '更多减脂好物',
      'wrapped-gift',
      'lemon',
      to('/home/model_more', { ids: '1,2,3,4,5,9,10,19,22,30,46', name: '减脂好物' }),
    ),
  ]),
]

/** Everything that goes on, from one place. */
const whatsOn = () => [
  header('活动广场'),
  carousel([
    slide(
      '全民减脂大赛',
      'trophy',
      ['全民减脂大赛', '上秤的数字说了算'],
      '去报名',
      '5b4bb5-9486e8',
      to('/subPackages/contest/index'),
    ),
    slide(
      '国庆吃喝玩乐',
      'luggage',
      ['吃喝玩乐', '集齐四张卡'],
      '去看看',
      'b3261e-f0894a',
      to('/subPackages/activity/temporary', {}, { isLogin: true }),
    ),
  ]),
  navigation(4, [
    entry('直播', 'television', 'rose', to('/subPackages/live/live-list')),
    entry('减脂大赛', 'trophy', 'lemon', to('/subPackages/contest/index')),
    entry('晒照投票', 'camera-with-flash', 'lilac', to('/subPackages/zuveroz-activity/index')),
    entry('限时秒杀', 'high-voltage', 'peach', to('/subPackages/activity/spike', { id: 0 })),
  ]),
  navigation(4, [
    entry('文章', 'newspaper', 'sky', to('/articleList/articleList')),
    entry('食谱', 'pot-of-food', 'sand', to('/bodyFat/recipe/detail', { id: 1 })),
    entry('知识练习', 'pencil', 'mint', to('/subPackages/examination/train_list', { id: 1 })),
    entry(
      '营养师考试',
      'graduation-cap',
      'lilac',
      to('/subPackages/examination/train_list', { id: 2 }, { isLogin: true }),
    ),
  ]),
  navigation(4, [
    entry('种草搜索', 'seedling', 'mint', to('/subPackages/growingGrass/search')),
    entry('素材库', 'framed-picture', 'sky', to('/subPackages/growingGrass/material-list', {}, { isLogin: true })),
    entry('推广文章', 'megaphone', 'lemon', to('/subPackages/articles/promotionList', {}, { isLogin: true })),
    entry('问卷', 'memo', 'rose', to('/subPackages/examination/index')),
  ]),
]

/** Ways to buy that cost less, or less trouble. */
const offers = () => [
  header('省钱专区'),
  module('multi_image', {
    content: [
      { ...task('首单三瓶', 'cup-with-straw', 'rose', [340, 340]), link: to('/shop/discount_goods', { is_first: 1 }) },
      { ...task('轻食礼包', 'wrapped-gift', 'lemon', [340, 340]), link: to('/shop/discount_goods', { is_comb: 1 }) },
      {
        ...task('新手礼盒', 'body-fat-scale', 'sky', [340, 340]),
        link: to('/order/confirm/gift_bag', { comb_id: 1 }, { isLogin: true }),
      },
      {
        ...task('楼下自提', 'convenience-store', 'mint', [340, 340]),
        link: to(
          '/order/confirm/mention_goods',
          { goods_id: 4, goods_sku_id: 401, num: 1, express: 1 },
          { isLogin: true },
        ),
      },
    ],
    options: { row: 2, mainHeading: '怎么买更省', subHeading: '首单、礼包、自提' },
    style: {
      ...card,
      imgPx: 4,
      imgPy: 4,
      contentPx: 8,
      contentPy: 8,
      imgTR: 12,
      imgBR: 12,
      mainColor: INK,
      subColor: QUIET,
    },
  }),
]

/** The templates by id; 6 is the home. */
export const TEMPLATES: Record<number, () => object[]> = {
  6: home,
  12: firstSteps,
  13: lightFood,
  14: whatsOn,
  15: offers,
}

import type { Component } from 'vue'
import { fetchAhead } from '@/kit/fetchAhead'
import type { PageSource, PageWindow } from '@/kit/pages'
import { ENTRY_PAGE, entryPage } from './entryPage'

/**
 * Every screen of the app by its route, with the options of its window: each subject's under its word. Links and the
 * server use these routes, so they stay as they are. The table has a file of its own, which comes after the entry page.
 */
export const pageConfig: Record<string, PageWindow> = {
  // templates
  [ENTRY_PAGE]: entryPage.window,
  'pages/micropage/micropage': { title: 'Molvi减脂', customBar: true },
  'pages/micropage/micropage_tabbar': { title: 'Molvi减脂', customBar: true },

  // health
  'pages/health-manage/health-manage': { title: '体脂管理', customBar: true },

  // account
  'pages/login/login': { title: '登录', customBar: true },
  'pages/login/register': { title: '' },
  'login/update_pwd': { title: '修改登录密码' },
  'login/resgister_result': { title: '登录' },
  'login/agreement': { title: '用户注册协议' },
  'login/services-agreement': { title: '服务协议' },
  'login/privacy': { title: '隐私政策', background: '#eeeeee' },
  'login/scheme': { title: '顾客优惠计划' },
  'login/complete_info': { title: '完善资料', background: '#eeeeee' },
  'login/forget_pwd': { title: '忘记密码' },
  'service/modify/modify2': { title: '修改密码' },
  'personal/support': { title: '技术支持', pullDownRefresh: true },

  // identity
  'attestation/index': { title: '认证' },
  'attestation/realname': { title: '实名认证' },
  'service/realname': { title: '完善信息' },
  'service/modify/modify': { title: '绑定手机' },
  'service/modify/modify1': { title: '修改手机' },
  'service/modify/modify3': { title: '设置支付密码' },

  // profile
  'home/member_index': { title: '服务中心', pullDownRefresh: true },
  'service/info': { title: '修改资料' },
  'subPackages/account-cancel/account-cancel': { title: '账号注销' },

  // settings
  'subPackages/app-setting/app-setting': { title: '设置' },
  'subPackages/app-setting/auth-setting': { title: '系统权限管理' },
  'subPackages/app-setting/app-auth-popup': { overlay: true },
  'app-update': { overlay: true },

  // blocks
  'subPackages/app-setting/block-users': { title: '屏蔽用户' },

  // reminders
  'subPackages/app-setting/remind-setting': { title: '设置提醒' },

  // feedbacks
  'service/feedback': { title: '用户反馈' },

  // webPages
  'pages/webview/webview': { title: '' },
  'subPackages/webview/webview': { title: 'Molvi减脂' },
  'preview-doc/preview-doc': { title: '预览' },

  // scale
  'health/fat-scale/body-data/auto-link': { title: '测量体重' },
  'health/fat-scale/parse-data/parse-data': { title: '测量结果', customBar: true, whiteTitle: true },

  // scaleReport
  'bodyFat/resultPoster/index': { title: '测量结果', customBar: true },
  'indicatorInfo/indicatorInfo': { title: '指标说明' },
  'subPackages/account-cancel/health-desc': { title: '身体指标说明' },

  // scaleHistory
  'health/health-data': { title: '减重数据', customBar: true, whiteTitle: true },
  'subPackages/tendencies/index': { title: '' },
  'bodyFat/dataRecording/tendency': { title: '上秤趋势' },

  // bodyProfile
  'health/improve-info': { title: '完善信息', customBar: true, whiteTitle: true },

  // bloodPressure
  'subPackages/watch/watch-component': { title: '血压管理' },

  // girth
  'subPackages/body-round/index': { title: '体围尺', customBar: true },
  'subPackages/body-round/record': { title: '历史记录', customBar: true },
  'subPackages/body-round/manual-record': { title: '手动记录', customBar: true },
  'subPackages/body-round/record-detail': { title: '测量详情', customBar: true },
  'subPackages/body-round/search': { title: '体围尺测量', customBar: true },
  'subPackages/body-round/equipment-record': { title: '体围尺测量', customBar: true },
  'subPackages/body-round/customize': { title: '自定义列表', customBar: true },
  'subPackages/body-round/equipment-info': { title: '设备信息' },
  'subPackages/body-tape/body-tape': { title: '围度尺', customBar: true },

  // foods
  'health/larder/larder': { title: '食物库' },
  'health/larder/larderSearch': { title: '食物库' },
  'health/larder/foodDetail': { title: '食物详情' },
  'health/larder/elementDetail': { title: '' },
  'health/clock/sportList': { title: '运动库' },

  // checkIns
  'health/clock/record': { customBar: true },
  'health/clock/gorecord': { customBar: true },
  'health/clock/analysis': { customBar: true },
  'health/clock/drinkingRecord': { title: '饮水打卡', plainBar: true },
  'health/clock/mood': { title: '心情记录', plainBar: true },
  'health/clock/sleep': { title: '睡眠记录', plainBar: true },

  // plans
  'subPackages/fat-plan/index': { title: '减脂方案结果' },
  'subPackages/fat-plan/createFat': { title: '减脂方案说明' },
  'subPackages/fat-plan/detail': { title: '减脂方案详情', customBar: true },
  'subPackages/fat-plan/detailStop': { title: '减脂方案详情' },
  'subPackages/fat-plan/report': { title: '健康报告' },
  'subPackages/fat-plan/past': { title: '我的减脂方案' },
  'subPackages/fat-plan/fatQrcode': { title: '减脂方案海报', customBar: true },
  'subPackages/fat-plan/noStart': { title: '我的方案' },

  // improvePlans
  'subPackages/improve-plan/improve-plan': { title: '改善计划', customBar: true },
  'subPackages/improve-plan/plan-list': { title: '改善计划', customBar: true },
  'subPackages/improve-plan/plan-detail': { title: '改善计划', customBar: true },
  'subPackages/improve-plan/empty': { title: '未匹配到相关计划', customBar: true },
  'subPackages/improve-plan/poster': { title: '生成计划', customBar: true, whiteTitle: true },

  // camps
  'bodyFat/camp/list': { title: '体脂营', customBar: true },
  'bodyFat/camp/activeDetail': { title: '活动详情', customBar: true },
  'bodyFat/camp/leaderBoard': { title: '排行榜', customBar: true },
  'bodyFat/camp/healthNotice': { title: '报名须知' },
  'bodyFat/camp/replayDetail': { title: '精彩回放' },
  'bodyFat/camp/pay': { title: '支付' },
  'bodyFat/camp/paySuccess': { title: '支付成功', customBar: true },

  // questionnaires
  'bodyFat/evaluation/index': { title: '趣味测评', customBar: true },
  'bodyFat/evaluation/evaluation': { customBar: true, whiteTitle: true },
  'bodyFat/evaluation/new_evaluation': { title: '健康问卷', customBar: true, whiteTitle: true },
  'bodyFat/evaluation/result': { title: '答题结果' },
  'bodyFat/evaluation/recommended': { title: '推荐方案' },
  'subPackages/examination/index': { title: '问卷列表' },

  // exams
  'subPackages/examination/notice': { title: '考试通知' },
  'subPackages/examination/list': { title: '考试系统' },
  'subPackages/examination/result': { title: '答题结果' },
  'subPackages/examination/train_list': { title: '练习' },
  'subPackages/examination/pay': { title: '付款' },

  // assistant
  'subPackages/health-aide/health-aide': { title: '健康助手Tazu', customBar: true },
  'subPackages/health-aide/history': { title: '对话历史', customBar: true },
  'subPackages/health-aide/history-detail': { title: '对话历史', customBar: true },
  'subPackages/health-aide/statistics': { title: '指标统计', customBar: true },
  'subPackages/audio/audio': { title: '录音测试' },

  // tongue
  'subPackages/tongue/start': { title: '开始检测', customBar: true, whiteTitle: true },
  'subPackages/tongue/index': { title: '拍摄舌头图像', customBar: true, whiteTitle: true },
  'subPackages/tongue/poster': { title: '生成报告', customBar: true, whiteTitle: true },
  'subPackages/tongue/share-reports': { title: '检测报告', customBar: true, whiteTitle: true },

  // messages
  'pages/chat/chat': { title: '聊天', customBar: true },
  'pages/chat-list/chat-list': { title: '', background: '#ffffff' },
  'subPackages/chat/chat': { title: '聊天' },
  'shop/msglist': { title: '商城消息' },
  'shop/msgdetails': { title: '消息详情', background: '#eeeeee' },
  'shop/systemMsg': { title: '陪伴助手' },

  // coaches
  'bodyFat/supervision/detail': { title: '督导详情主页', customBar: true },
  'bodyFat/supervision/student': { title: '学员列表' },
  'bodyFat/supervision/case': { title: '减脂故事' },
  'subPackages/chat-student-detail/chat-student-detail': { title: '用户详情' },

  // honours
  'bodyFat/honor/list': { title: '我的荣誉', customBar: true },
  'bodyFat/mustLearn/list': { title: '减脂必学' },
  'bodyFat/occupation/index': { customBar: true },
  'subPackages/director/director-detail': { title: '活动报名' },

  // goods
  'pages/shop/index': { title: '', customBar: true },
  'shop/search': { title: '搜索' },
  'shop/classilyscreen': { title: '全部商品' },
  'shop/goods': { title: '商品详情' },
  'home/model_more': { title: '更多' },
  'personal/collection': { title: '商品关注' },
  'service/my_collect': { title: '我的关注' },

  // reviews
  'shop/evaluate': { title: '评价列表' },
  'order/appraisal': { title: '评价晒单' },
  'order/appraisal_list': { title: '评价晒单' },

  // cart
  'pages/shop/card': { title: '' },

  // packages
  'shop/discount_goods': { title: '礼包详情', pullDownRefresh: true },
  'order/confirm/comb_goods': { title: '确认订单' },
  'order/confirm/gift_bag': { title: '确认订单' },

  // flashSales
  'order/confirm/seckill_goods': { title: '确认订单' },

  // groupBuying
  'group/index': { title: '拼团买' },

  // groupBookings
  'service/group_work/details': { title: '拼团详情' },
  'service/group_work/goods_details': { title: '商品详情' },

  // coupons
  'coupon/list': { title: '我的优惠券', pullDownRefresh: true, background: '#eeeeee' },
  'coupon/coupon': { title: '领券中心', pullDownRefresh: true, background: '#eeeeee' },
  'coupon/detail': { title: '优惠券详情', background: '#eeeeee' },
  'coupon/rule': { title: '使用规则', background: '#eeeeee' },
  'coupon/applygoods': { title: '优惠券适用商品', background: '#eeeeee' },
  'service/my_coupon': { title: '我的优惠券' },

  // addresses
  'subPackages/address/list': { title: '地址管理' },
  'subPackages/address/edit': { title: '添加地址' },

  // orders
  'order/confirm/goods': { title: '确认订单' },
  'order/list': { title: '订单列表', customBar: true },
  'order/detail': { title: '订单详情' },
  'order/logistics': { title: '物流详情' },

  // payments
  'order/pay/pay': { title: '付款', customBar: true },
  'order/pay/pay_distribution': { title: '付款' },
  'subPackages/pay-behalf/pay-behalf': { title: '付款', customBar: true },
  'webvieWxPay/webvieWxPay': { title: '支付' },

  // pickUpOrders
  'order/mention/list': { title: '订单列表', pullDownRefresh: true },
  'order/mention/detail': { title: '订单详情' },
  'order/confirm/mention_goods': { title: '确认订单' },

  // promotedOrders
  'order/promote/list': { title: '推广订单列表', pullDownRefresh: true },
  'order/promote/detail': { title: '推广订单详情' },

  // afterSale
  'order/after_sale/list': { title: '售后订单', pullDownRefresh: true },
  'order/after_sale/detail': { title: '售后订单详情' },
  'order/after_sale/select_type': { title: '选择售后类型' },
  'order/after_sale/goodses_select': { title: '批量商品选择' },
  'order/after_sale/return_desc': { title: '退换货说明' },
  'order/after_sale/return': { title: '退货' },
  'order/after_sale/exchange': { title: '换货' },
  'order/after_sale/refund': { title: '申请退款' },
  'order/after_sale/reissue': { title: '补发商品' },

  // points
  'integral/integral/coupon': { title: '优惠券详情' },
  'integral/integral/applygoods': { title: '优惠券适用商品' },
  'integral/integral/part': { title: '积分专区' },
  'integral/integral/goods': { title: '积分商品详情' },
  'integral/my_integral': { title: '积分' },
  'integral/integral_rule': { title: '积分规则', pullDownRefresh: true },

  // pointsOrders
  'integral/confirm/goods': { title: '确认订单' },
  'integral/pay/pay': { title: '付款' },
  'integral/change/record': { title: '兑换记录', pullDownRefresh: true },
  'integral/change/detail': { title: '兑换记录详情' },
  'integral/change/logistics': { title: '物流详情' },

  // exchangeCodes
  'exchangeCode/index/index': { title: '兑换码' },
  'exchangeCode/exchangeArea/exchangeArea': { title: '兑换专区' },

  // tickets
  'subPackages/myTickets/tickets-list': { title: '门票列表' },
  'subPackages/myTickets/myTickets': { title: '我的门票' },
  'subPackages/myTickets/my-tickets-detail': { title: '门票详情' },
  'subPackages/myTickets/tickets-order': { title: '扫码核销' },
  'subPackages/myTickets/ticket-details': { title: '门票详情' },
  'subPackages/myTickets/particpantInfo': { title: '确认参会人信息' },

  // stock
  'subPackages/myStock/stocking/stocking': { title: '进货' },
  'subPackages/myStock/stocking/confirm-order': { title: '确认进货' },
  'subPackages/myStock/stocking/confirm-reservation': { title: '确认进货' },

  // wallet
  'service/my_purse': { title: '充值' },
  'service/bank_card/mine': { title: '我的银行卡' },
  'service/bank_card/add': { title: '添加银行卡' },
  'service/xy_bank_card/mine': { title: '我的银行卡' },
  'service/xy_bank_card/add': { title: '添加银行卡' },
  'service/withdraw_card': { title: '提现' },
  'service/mywallet': { title: '我的钱包' },
  'service/mytrade': { title: '交易记录' },
  'service/edu-record': { title: '使用记录' },

  // members
  'service/member/vip': { title: 'VIP会员', background: '#eeeeee' },
  'subPackages/upTips/upAB': { title: '升级提醒' },

  // distribution
  'subPackages/distribution/distribution': { title: '我的客户' },
  'subPackages/qrcode/qrcode': { title: '我的邀请码', customBar: true, whiteTitle: true },

  // supplies
  'subPackages/distribution/order/list': { title: '订单列表' },
  'subPackages/distribution/order/detail': { title: '订单详情' },

  // smallShops
  'personal/small_shop/smallshop': { title: '开通小店', pullDownRefresh: true },
  'personal/small_shop/index': { title: '个人中心', pullDownRefresh: true },
  'personal/customer/manage': { title: '小店客户', pullDownRefresh: true },
  'personal/customer/details': { title: '客户详情' },
  'personal/customer/orderlist': { title: '店铺订单', pullDownRefresh: true },
  'personal/customer/orderdetails': { title: '用户订单详情' },

  // posts
  'service/dynamicCircle/list': { title: '动态圈' },
  'service/dynamicCircle/detail': { title: '动态详情' },
  'service/dynamicCircle/releaseDynamic': { title: '发布动态', customBar: true },
  'service/dynamicCircle/myList': { title: '我的动态' },
  'service/issue': { title: '发布动态', customBar: true },
  'service/my_dynamic': { title: '我的动态' },
  'shop/search-content': { title: '搜索结果' },

  // stories
  'service/losefatStory/releaseStory': { title: '发布动态', customBar: true },
  'service/losefatStory/list': { title: '减脂故事' },
  'service/losefatStory/myList': { title: '减脂故事' },
  'service/losefatStory/detail': { title: '减脂故事详情' },
  'shop/search-fat': { title: '搜索结果' },

  // articles
  'article/essay/essay': { title: '文章详情' },
  'article/index/index': { title: '' },
  'articleList/articleList': { title: '文章列表', pullDownRefresh: true },
  'categoryList/categoryList': { title: '分类列表', pullDownRefresh: true },
  'bodyFat/growingGrass/detail': { title: '文章详情', customBar: true },
  'subPackages/growingGrass/search': { title: '文章搜索' },
  'subPackages/articles/promotionList': { title: '文章推广' },
  'subPackages/articles/promotionDetail': { title: '用户列表' },

  // materials
  'subPackages/growingGrass/add-material': { title: '新增素材' },
  'subPackages/growingGrass/material-list': { title: '素材列表' },

  // recipes
  'bodyFat/recipe/detail': { title: '食谱详情' },

  // posters
  'health/sharePoster/template/poster-index': { title: '海报模板', customBar: true, whiteTitle: true },
  'health/sharePoster/template/diff-data': { title: '核心数据对比', customBar: true, whiteTitle: true },
  'health/sharePoster/template/diff-photo': { title: '前后照片对比', customBar: true, whiteTitle: true },
  'health/sharePoster/template/new-data': { title: '最新健康数据', customBar: true, whiteTitle: true },
  'health/sharePoster/template/health-record': { title: '上秤记录' },
  'health/sharePoster/template/params': { title: '', customBar: true, whiteTitle: true },

  // votes
  'subPackages/zuveroz-activity/index': { title: '活动排行榜', customBar: true, whiteTitle: true },
  'subPackages/zuveroz-activity/release': { title: '发布照片' },
  'subPackages/zuveroz-activity/detail': { title: '活动详情', customBar: true, whiteTitle: true },

  // contests
  'subPackages/contest/index': { title: 'Molvi全民减脂大赛', customBar: true },
  'subPackages/contest/sign': { title: '报名信息' },
  'subPackages/contest/record': { title: '上秤记录' },
  'subPackages/contest/top-list': { title: 'Molvi全民减脂大赛活动排行榜', customBar: true, whiteTitle: true },

  // events
  'subPackages/eleven-event/eleven-event': { title: '双十一活动详情' },
  'subPackages/activity/spike': { title: '限时秒杀' },
  'subPackages/activity/temporary': { title: '国庆', customBar: true, whiteTitle: true },
  'subPackages/activity/upload': { title: '资料上传' },

  // live
  'subPackages/live/live-list': { title: '直播列表' },
  'subPackages/live/live-detail': { title: '直播详情', customBar: true },
}

const screens = import.meta.glob<{ default: Component }>(['./screens/**/*.vue', '!./screens/pages/index/index.vue'])

/** The screen behind a route, or nothing when no page has that route. */
export function findPage(route: string): PageSource | undefined {
  // Links may ask for anything, "constructor" too.
  const window = Object.hasOwn(pageConfig, route) && pageConfig[route]
  if (!window) return undefined
  if (route === ENTRY_PAGE) return entryPage
  return { window, load: () => screens[`./screens/${route}.vue`]!().then(file => file.default) }
}

const FETCHED_AHEAD = /^subPackages\/(zuveroz-activity|tongue)\//

/** Fetches screens that people open from the entry page, so that they are there at once. */
export function fetchScreens() {
  const routes = Object.keys(pageConfig).filter(route => FETCHED_AHEAD.test(route))
  for (const route of routes) fetchAhead(findPage(route)!.load)
}

/*
 * Builds complete HTML pages on the server, meant to be shown in a frame of the app. Each route
 * here passes a title and a fragment of markup to `page`, which sets them into one shell with the
 * shared styles and sends the result. When the browser has parsed the shell, its last script posts
 * the title to the parent window. The `html` tag escapes plain strings but leaves nested `html`
 * fragments as they are, so content has to be built with that tag to arrive as markup.
 */
import { html, raw } from 'hono/html'
import { subject, type Call } from './frame'

// Web pages of the house that the app shows inside itself.

export const page = (c: Call, title: string, content: unknown) =>
  c.html(
    html`<!doctype html>
      <html lang="zh-CN">
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <style>
          ${raw(STYLES)}
        </style>
        ${content}
        <script>
          // The app shows it above the page.
          parent.postMessage({ title: document.title }, '*')
        </script>
      </html>`,
  )

/**
 * `page` reads this only when a request comes, so it may stand below. The rule `h1 + div` reaches
 * just the div that directly follows a heading: anything put between the two loses the grey,
 * centred look.
 */
const STYLES = `
  body { margin: 0; padding: 16px; color: #1f2937; background: #f5f5f5; font: 15px/1.6 system-ui, sans-serif; word-break: keep-all; overflow-wrap: anywhere; }
  p { width: fit-content; max-width: 78%; margin: 0 0 12px; padding: 8px 14px; border-radius: 16px; background: #fff; }
  p.mine { margin-left: auto; color: #fff; background: #087f63; }
  time { display: block; margin: 0 0 6px; color: #6b7280; font-size: 12px; text-align: center; }
  h1 { margin: 96px 0 8px; font-size: 20px; text-align: center; }
  h1 + div { color: #6b7280; text-align: center; }
  input { flex: 1; min-width: 0; height: 44px; padding: 0 16px; border: 0; border-radius: 22px; background: #f5f5f5; font-size: 16px; }
  button { height: 44px; padding: 0 20px; border: 0; border-radius: 22px; color: #fff; background: #087f63; font: inherit; font-weight: 600; }
`

export const webPages = subject()

webPages.get('/shop/official_account/official_account_success', c =>
  page(
    c,
    '公众号',
    html`<h1>关注Molvi减脂公众号</h1>
      <div>在微信里搜索“Molvi减脂”，接收订单通知</div>`,
  ),
)

/**
 * The page prints the purpose before the data, unlike the order in these rows.
 */
const SHARED: [partner: string, data: string, purpose: string][] = [
  ['微信开放平台', '昵称、头像', '用微信登录，把内容分享给好友'],
  ['支付宝、微信支付', '订单号、金额', '付款和退款'],
  ['推送服务', '设备标识、系统版本', '把提醒和消息送到手机'],
  ['体脂秤服务', '身高、年龄、性别、体重、阻抗', '计算体脂率等身体指标'],
  ['快递公司', '收货人、电话、地址', '把商品送到家'],
]

// This style element comes after the shared one and adds to it for this page alone. The tag joins
// the array from `map` without commas.
webPages.get('/use-sdk', c =>
  page(
    c,
    '与第三方共享个人信息清单',
    html`<style>
        section {
          margin-bottom: 12px;
          padding: 16px;
          border-radius: 12px;
          background: #fff;
        }
        h2 {
          margin: 0 0 4px;
          font-size: 16px;
        }
        small {
          color: #6b7280;
          font-size: 14px;
        }
      </style>
      ${SHARED.map(
        ([partner, data, purpose]) =>
          html`<section>
            <h2>${partner}</h2>
            ${purpose}<br />
            <small>共享：${data}</small>
          </section>`,
      )}`,
  ),
)

// Where payments end that a web page has begun.
for (const [path, title, advice] of [
  ['paySuccess/paySuccess', '支付成功', '可以回到刚才的页面查看订单'],
  ['paylose/paylose', '支付没有完成', '没有扣款，可以回到刚才的页面重新支付'],
] as const) {
  // Each turn of the loop has its own title and advice, which the handler keeps. The path alone
  // decides the text; the order number is repeated from the query and not looked up, and without
  // one its place stays blank.
  webPages.get(`/pagesPayment/${path}`, c =>
    page(
      c,
      title,
      html`<h1>${title}</h1>
        <div>订单 ${c.req.query('orderNo')}<br />${advice}</div>`,
    ),
  )
}

/** What a refusal may ask for, and where one does that. Words about the app or its shop as such ask for nothing. */
const WAYS: [what: RegExp, text: string, route: string][] = [
  [/(没有?|未|请先?)开通小店/, '去开通小店', '/personal/small_shop/smallshop'],
  [/请先?升级(为|会员|等级)(?!.*版)/, '看怎么升级', '/service/member/vip'],
]

/** The way on from a refusal, where it names something that somebody can do. */
export function wayOn(reason: string) {
  const [, text, route] = WAYS.find(([what]) => what.test(reason)) ?? []
  return text && route ? { text, route } : undefined
}

/** What a payment service shows of an order. */
export interface Payment {
  subject: string
  number: string
  /** In yuan. */
  price: string
}

/**
 * Reads the server's signed fields as a payment service does. Alipay's are one text and hold the order; of WeChat's
 * the service itself knows the order, so the stand-in server sends it along.
 */
export function readPayment(order: Record<string, unknown> | string): Payment {
  if (typeof order === 'string') {
    const { subject = '', out_trade_no = '', total_amount = '' } = parse(new URLSearchParams(order).get('biz_content'))
    return { subject: String(subject), number: String(out_trade_no), price: String(total_amount) }
  }
  const { body = '', out_trade_no = '', total_fee } = order
  const price = total_fee === undefined ? '' : (Number(total_fee) / 100).toFixed(2)
  return { subject: String(body), number: String(out_trade_no), price }
}

function parse(text: string | null): Record<string, unknown> {
  try {
    return JSON.parse(text ?? '{}')
  } catch {
    return {}
  }
}

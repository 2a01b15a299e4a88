import type { Address } from '@/api/addresses'

/** The whole address in one line. */
export const addressLine = ({ province, city, district, town, address }: Partial<Address>) =>
  [province, city, district, town, address].filter(Boolean).join(' ')

/** What is missing before it can be saved, in words. */
export function addressTrouble({ consignee, phone, province, city, area_id, address }: Partial<Address>) {
  if (!consignee) return '请输入收件人'
  if (!phone) return '请输入收件人电话'
  if (!/^1\d{10}$/.test(phone)) return '请输入正确的收件人电话'
  if (!province || !city || !area_id) return '请选择完整的省市区'
  return address ? '' : '请输入收件人详细地址'
}

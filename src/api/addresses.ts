import { call, type CallOptions } from '@/common/call'
import { deleteObj } from '@/common/records'

/** Where somebody has his parcels sent. */
export interface Address {
  id: number
  /** Who takes them. */
  consignee: string
  phone: string
  province: string
  province_id: number
  city: string
  city_id: number
  district: string
  district_id: number
  /** As the editor sends the district; its id is the street's where one was chosen. */
  area: string
  area_id: number
  town?: string
  town_id?: number
  address: string
  is_default: number
}

export const getAddresses = (onlyDefault = false, options?: CallOptions) =>
  call<{ list: Address[] }>('GET', '/api/user/addresses', onlyDefault ? { is_default: 1 } : {}, options).then(
    ({ list = [] }) => list,
  )

export const getAddress = (id: number | string) =>
  call<{ data: Address }>('GET', `/api/user/addresses/${id}`).then(({ data }) => data)

export const makeDefault = (id: number) =>
  call('PUT', `/api/user/addresses/${id}`, { is_default: 1 }, { isLoading: true })

export const deleteAddress = (id: number) => call('DELETE', `/api/user/addresses/${id}`)

/** Resolves with the id; a refusal is for the editor to tell. */
export async function saveAddress(address: Partial<Address>) {
  const { id, ...form } = address
  const body = deleteObj({ ...form, area_id: form.area_id || form.district_id, is_default: form.is_default ?? 0 })
  const path = id ? `/api/user/addresses/${id}` : '/api/user/addresses'
  const options = { isLoading: true, quiet: true }
  const { data } = await call<{ data?: { address_id: number } }>(id ? 'PUT' : 'POST', path, body, options)
  return id ?? data!.address_id
}

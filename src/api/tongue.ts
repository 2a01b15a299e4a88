import { call } from '@/common/call'
import { deleteObj } from '@/common/records'

export interface TongueCount {
  is_can_use: number
  /** Of the latest report; empty without one. */
  id: number | ''
  cover_image: string
  /** Lets a detection on another account be kept for this one. */
  ticket?: string
}

export const getTongueCount = (isLoading = false) =>
  call<{ data: TongueCount }>('GET', '/api/tongue/report/count', undefined, { isLoading, quiet: true }).then(
    ({ data }) => data,
  )

/** The address of a picture with a code that leads here. */
export const getTongueCode = () =>
  call<{ data: string }>('GET', '/api/tongue/report/get/share/qrcode', undefined, { quiet: true }).then(
    ({ data }) => data,
  )

export interface Finding {
  feature_group: string
  feature_name?: string
  feature_interpret?: string
}

interface Seen {
  image: string
  value: Finding[]
}

interface Advice {
  title: string
  advice: string
}

export interface TongueReport {
  id: number
  user_id: number
  big_physique_name_title: string
  small_physique_name_title: string
  syndrome_name: string
  syndrome_introduction: string
  score: number
  physique_name: string
  physique_analysis: string
  typical_symptom: string
  risk_warning: string
  features_error: Partial<Record<'tongue' | 'tongue_bottom' | 'facial', Seen>>
  advices: Partial<Record<'sport' | 'sleep', Advice[]>>
  data_sources?: string
}

export const getTongueReport = (id: string, form_user_id?: string) =>
  call<{ list: TongueReport }>('GET', '/api/tongue/report/get/last/report', deleteObj({ id, form_user_id }), {
    quiet: true,
  }).then(({ list }) => list)

export interface TongueGoods {
  id: number
  name: string
  main_image: string
  /** -1: `cost_price` holds. */
  sale_price?: number
  cost_price: number
}

export const getTongueGoods = (id: string, form_user_id?: string) =>
  call<{ list: TongueGoods[]; data?: { content?: string } }>(
    'GET',
    '/api/tongue/report/get/goods',
    deleteObj({ id, form_user_id }),
    { quiet: true },
  )

/** The three photos by what they show: surface, underside, face. */
export type TonguePhotos = Partial<Record<'tf_image_id' | 'tb_image_id' | 'ff_image_id', number | string>>

/** On whose account it is kept, where it isn't the one that is logged in. */
export interface TongueAccount {
  user_id?: string
  ticket?: string
}

const LONGEST = 120_000
/** Another photo is taken sooner than that. */
const LONGEST_LOOK = 30_000

/** What one photo shows. */
export const recognise = (photo: TonguePhotos, account: TongueAccount) =>
  call<{ list: string[] }>('POST', '/api/tongue/report/get/report', deleteObj({ is_all: 0, ...photo, ...account }), {
    quiet: true,
    timeout: LONGEST_LOOK,
  }).then(({ list = [] }) => list)

/** The report on all three; it uses up a detection. */
export const makeTongueReport = (photos: TonguePhotos, account: TongueAccount) =>
  call<{ data: number; list?: { coupon_name?: string } }>(
    'POST',
    '/api/tongue/report/get/report',
    deleteObj({ is_all: 1, ...photos, ...account }),
    { quiet: true, timeout: LONGEST },
  ).then(({ data, list }) => ({ id: data, coupon_name: list?.coupon_name }))

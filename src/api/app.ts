import { alert } from '@/common/alert'
import { answerOf, call } from '@/common/call'
import { uploadFile } from '@/common/request'
import type { User } from '@/store'

/** The round button that floats over the pages and leads to a place of the maker's choice. */
export interface HoverButton {
  link?: string
  cover?: string
  is_show?: number
}

export const getHoverButton = () => call<{ list?: HoverButton }>('GET', '/api/hover').then(answer => answer.list)

export interface NewVersion {
  /** The text of the changes. */
  update_content: string
  download_url: string
  /** The user can't put it off. */
  is_coerce: number
  package_type?: number
  /** Its name, such as "1.2.0". */
  version: string
}

export interface VersionAnswer {
  is_update: number
  update_info?: NewVersion
}

interface VersionQuestion {
  /** The number of the installed version. */
  version: number
  /** 2 is Android, 1 is iOS. */
  type: 1 | 2
  /** The client id for push notices. */
  cid?: string
}

export const getNewVersion = (question: VersionQuestion, isLoading = false) =>
  call<{ data?: VersionAnswer }>('GET', '/api/app/versions', question, { isLoading }).then(answer => answer.data)

export interface InstalledVersion {
  edition_name: string
  package_type: number
  /** As JSON. */
  device_information: string
}

/** Tells the server which version was installed, and on what. */
export const reportUpdate = (update: InstalledVersion) =>
  call('POST', '/api/add/app/versions/record', update, { quiet: true })

export interface Visit {
  /** User id of the one who shared the link. */
  share_from?: string
  scene_id?: string
  /** What was shared: 1 a post, 2 a story or the home page, 3 goods … */
  type: string
}

export const addVisitor = (visit: Visit) => call('POST', '/api/add/visitor', visit, { reads: true })

/** Only for somebody who is logged in: a guest's call is dropped and never settles. */
export const getUser = () =>
  call<{ data?: User }>('GET', '/api/users', {}, { checkLogin: true }).then(answer => answer.data)

/** A code that tells the companion mini program once who the user is. */
export const getUserCode = () =>
  call<{ data: { code: string } }>('GET', '/api/user/code', {}, { quiet: true, isLoading: true }).then(
    answer => answer.data.code,
  )

export const bindShare = (from: string) => call('POST', '/api/user/share/binds', { from }, { quiet: true })

export interface UnreadMessages {
  message_count: number
  system_notice_count: number
}

export const getUnreadMessages = () =>
  call<{ data?: Partial<UnreadMessages> }>('GET', '/api/chat/user/query-not-read-message-count').then(
    ({ data = {} }) => data,
  )

/** What a picture is for; the server keeps it with the picture. */
export type UploadType =
  | 'headimg'
  | 'body_photo'
  | 'proof'
  | 'feedback_img'
  | 'transfer_img'
  | 'bank_transfer'
  | 'identity_card'
  | 'photo_front'
  | 'photo_back'
  | 'shop_logo'
  | 'tongue_photo'
  | 'scale_contrast_img'
  | 'material'
  | 'chat'
  | 'chat_voice'
  | 'rir_activity'
  | 'guoqing'
  | 'fat_loss_competition_image'
  | 'fat_loss_competition_video'

export interface UploadedFile {
  /** What a form sends on. */
  upload_id: number
  /** Where the file can be seen. */
  url: string
  path: string
}

/** A file as a form holds it. What was stored before may be named by a text, such as a path. */
export interface AttachedFile {
  upload_id: number | string
  url: string
}

/** Uploads one file as a picker gave it; the user has read it when that fails. */
export const upload = (filePath: string, upload_type: UploadType, isLoading = true) =>
  answerOf<{ data?: UploadedFile }>(callbacks =>
    uploadFile({
      url: '/api/wechat/miniapp/uploads',
      filePath,
      ajaxData: { upload_type },
      isLoading,
      ...callbacks,
    }),
  ).then(({ data }) => {
    if (data) return data
    const error_msg = '上传没有成功，请再试一次'
    alert.error(error_msg)
    throw { error_msg }
  })

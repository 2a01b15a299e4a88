import { call, LONGEST_READ } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'

/** A text with its pictures that somebody keeps for a later post. */
export interface Material {
  id: number
  content: string
  created_at: number
  imgs: { id: number; path: string }[]
}

export const getMaterials = (page: number) =>
  call<{ list: PagedList<Material> }>('GET', '/api/article/materials', { page }).then(({ list = noPage() }) => list)

/** The same pictures again are the same material. */
export const addMaterial = (content: string, img: { url: string; id: number }[]) =>
  call('POST', '/api/article/materials', { content, img }, { isLoading: true, timeout: LONGEST_READ })

export const deleteMaterial = (id: number) =>
  call('DELETE', `/api/article/materials/${id}`, undefined, { isLoading: true })

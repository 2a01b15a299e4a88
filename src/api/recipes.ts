import { call, NOTHING } from '@/common/call'
import { completed } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { Liked } from './posts'

export interface RecipeCard extends Liked {
  cover: string
  title: string
}

export interface Recipe extends Liked {
  title: string
  /** HTML. */
  content: string
  /** 1 with pictures, 2 with a film. */
  type: number
  /** Its pictures, or first of all its film. */
  scale_recipe_image: { path: string }[]
}

/** A recipe, with a page of others that one may like. */
export const getRecipe = (id: string, page: number) =>
  call<{ data?: Recipe; list?: PagedList<RecipeCard> }>('GET', `/api/scale/recipe/recipe/${id}`, { page }).then(
    ({ data, list = noPage() }) => {
      if (!data) throw NOTHING
      return { data: completed(data, { scale_recipe_image: [] }), list }
    },
  )

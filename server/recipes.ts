/*
 * Turns the fixed recipe table into cards and full recipes with pictures, likes and nutrition
 * figures. Each row's ingredient text is parsed and matched with the food table, and that one
 * parser feeds the figures, the page's ingredient list, the pictures and the search for related
 * recipes. Figures are computed once on loading, whereas likes are read for each request. Ids are
 * places in the table counted from 1, so a row inserted in the middle would shift the ids after
 * it.
 */
import type { Recipe, RecipeCard } from '../src/api/recipes'
import { countsOf, toggle } from './community'
import { dish, ingredients } from './dishes'
import { foodList } from './foods'
import { body, ok, okList, paged, Refusal, subject, type Call } from './frame'
import { RECIPE_ROWS, type RecipeRow } from './content/recipeTable'

interface Ingredient {
  name: string
  amount: string
  grams: number
  /**
   * Missing when the food table doesn't have it; it then adds nothing to the figures and gets no
   * picture.
   */
  food?: (typeof foodList)[number]
}

/** What the food table knows of something that goes into a meal: some things it has only steamed. */
const foodNamed = (name: string) => foodList.find(food => [name, `蒸${name}`].includes(food.name))

/**
 * Expects entries joined by `、`, each a name, a space and an amount, with the grams after a slash
 * if the amount doesn't begin with them. So `鸡蛋 2个/100` weighs 100 grams and `燕麦 40克` weighs 40,
 * while an amount without any number weighs 0.
 */
export function ingredientsOf({ food }: RecipeRow): Ingredient[] {
  return food.split('、').map(one => {
    const [name = '', said = ''] = one.split(' ')
    const [amount = '', grams] = said.split('/')
    return { name, amount, grams: Number(grams ?? parseFloat(amount)) || 0, food: foodNamed(name) }
  })
}

/** Of one portion, from the food table. */
export function figuresOf(row: RecipeRow) {
  // The table's values are for 100 grams: 40 grams of something with 380 add 152.
  const sum = (of: 'calory' | 'protein') =>
    ingredientsOf(row).reduce((all, { grams, food }) => all + ((food?.[of] ?? 0) * grams) / 100, 0)
  // Energy is rounded to tens, so 347 becomes 350, and protein to whole grams.
  return { energy: Math.round(sum('calory') / 10) * 10, protein: Math.round(sum('protein')) }
}

const PICTURES = 1
const FILM = 2

/** All recipes of the house: whoever answers questions may quote them. */
export const recipes = RECIPE_ROWS.map((row, place) => ({ ...row, id: place + 1, ...figuresOf(row) }))
type StoredRecipe = (typeof recipes)[number]

const counts = (c: Call, { id, likes }: StoredRecipe) => {
  const { is_my_like, like_num } = countsOf(c, 'recipe', { id, likes, shares: 0 })
  return { id, is_my_like, like_num }
}

const card = (c: Call, recipe: StoredRecipe): RecipeCard => ({
  ...counts(c, recipe),
  title: recipe.title,
  cover: dish(recipe.meal, '688x688'),
})

function content(recipe: StoredRecipe) {
  const rows = ingredientsOf(recipe).map(({ name, amount }) => `<tr><td>${name}</td><td>${amount}</td></tr>`)
  return `<p>一人份约${recipe.energy}千卡，蛋白质${recipe.protein}克。</p>
    <h3>食材</h3><table><tbody>${rows.join('')}</tbody></table>
    <h3>做法</h3><ol>${recipe.steps.map(step => `<li>${step}</li>`).join('')}</ol>
    <blockquote>${recipe.tip}</blockquote>`
}

function pictures(recipe: StoredRecipe) {
  // The filter makes `food!` below valid, as unknown ingredients have no emoji to show.
  const things = ingredientsOf(recipe)
    .filter(({ food }) => food)
    .map(({ name, amount, food }): [string, string, string] => [food!.emoji, name, amount])
  return [dish(recipe.meal), ingredients(things, recipe.meal.ground)]
}

/**
 * Also checks the id before a like is stored, so nothing is counted for a recipe that doesn't
 * exist.
 */
function recipeCalled(id: unknown) {
  const recipe = recipes.find(one => one.id === Number(id))
  if (!recipe) throw new Refusal('食谱不存在或已下架')
  return recipe
}

/** What has something in common with a recipe comes first. */
function related(recipe: StoredRecipe) {
  const own = ingredientsOf(recipe).map(({ name }) => name)
  const shared = (one: StoredRecipe) => ingredientsOf(one).filter(({ name }) => own.includes(name)).length
  // `filter` makes a new array, so sorting leaves the shared `recipes` in order. Recipes with
  // equally many common ingredients keep the table's order, which keeps the pages stable.
  return recipes.filter(one => one !== recipe).sort((one, other) => shared(other) - shared(one))
}

export const recipeSubject = subject()

recipeSubject.get('/api/scale/recipe/recipe/:id', c => {
  const recipe = recipeCalled(c.req.param('id'))
  const { film, title } = recipe
  const data: Recipe = {
    ...counts(c, recipe),
    title,
    content: content(recipe),
    type: film ? FILM : PICTURES,
    scale_recipe_image: (film ? [film] : pictures(recipe)).map(path => ({ path })),
  }
  const list = related(recipe).map(one => card(c, one))
  return c.json({ ...okList(paged(c, list)), data })
})

recipeSubject.post('/api/scale/recipe/like', async c => {
  toggle(c, 'recipe', recipeCalled((await body<{ id: number }>(c)).id).id)
  return c.json(ok())
})

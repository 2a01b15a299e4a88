/*
 * Checks the food and sport tables for figures that can't be true, double names and missing
 * pictures, then the routes that search and describe them. The table tests read foodList directly
 * and list the offenders, so a failure names the rows to mend.
 */
import { expect, test } from 'vitest'
import { foodList } from './foods'
import { emoji } from './pictures'
import { phoneOf } from './testing'

test('the energy of every food fits what it is made of', () => {
  const wrong = foodList.filter(({ calory, protein, fat, carbohydrate, fibre, alcohol }) => {
    // Kilocalories per gram: 4 for protein and carbohydrate, 9 for fat, 7 for alcohol. With 10 g
    // each of protein, fat and carbohydrate, 5 g of it fibre, most is 170, and anything from 133
    // to 185.2 passes.
    const most = 4 * protein + 9 * fat + 4 * carbohydrate + 7 * alcohol
    // Of fibre the body takes half or nothing.
    return !(calory <= most * 1.06 + 5 && calory >= (most - 4 * fibre) * 0.92 - 5)
  })
  expect(
    wrong.map(({ name, calory, protein, fat, carbohydrate }) => [name, calory, protein, fat, carbohydrate]),
  ).toEqual([])
  for (const { name, protein, fat, carbohydrate, fibre, edible } of foodList) {
    // The one gram above 100 leaves room for rounded figures.
    expect(protein + fat + carbohydrate, name).toBeLessThanOrEqual(101)
    // Carbohydrate is given with the fibre in it, as the reckoning of energy above and of the
    // glycemic load relies on.
    expect(fibre, name).toBeLessThanOrEqual(carbohydrate)
    expect(edible, name).toBeLessThanOrEqual(100)
  }
})

test('no food stands twice, and every food and sport has a picture of its own', async () => {
  const names = foodList.map(({ name }) => name)
  // indexOf finds the first place of a name, so only its repetitions are left.
  expect(names.filter((name, place) => names.indexOf(name) !== place)).toEqual([])

  const phone = await phoneOf().start()
  const sports: { cover: string }[] = []
  for (const page of [1, 2, 3, 4]) sports.push(...(await phone.get(`/api/scale/sports?page=${page}`)).body.list.data)
  const pictures = [...foodList.map(food => food.large_image_url), ...sports.map(sport => sport.cover)]
  const drawn = new Set(pictures.map(address => /art\/(.*)\.svg/.exec(address)![1]!))
  // Names for which emoji() has no drawing; the list shows which ones are missing.
  expect([...drawn].filter(name => !emoji(name))).toEqual([])
})

test('a search finds parts of names, in one category or in all', async () => {
  const phone = await phoneOf().start()
  const names = async (query: string) =>
    (await phone.get(`/api/scale/foods?${query}`)).body.list.data.map((food: { name: string }) => food.name)
  expect(await names('name=豆浆')).toEqual(['无糖豆浆', '甜豆浆'])
  // Names that begin with the text come before those that merely hold it.
  expect((await names('name=牛肉'))[0]).toMatch(/^牛肉/)
  const { list } = (await phone.get('/api/scale/food/categorys')).body
  const fruit = list.find((category: { name: string }) => category.name === '水果').id
  expect(await names(`cat_id=${fruit}&name=苹果`)).toEqual(['苹果'])
  expect(await names(`cat_id=${fruit}&name=豆浆`)).toEqual([])
})

test('a food tells where it stands among grains, and what speaks for it', async () => {
  const phone = await phoneOf().start()
  const apple = foodList.find(({ name }) => name === '苹果')!
  const { data } = (await phone.get(`/api/scale/foods/${apple.id}`)).body
  // The load leaves out fibre: about 12 g of other carbohydrate at an index of 36 give 36 * 12 /
  // 100 = 4.3.
  expect(data).toMatchObject({ calory: 52, edible: 85, gi: 36, gi_desc: '低GI', gl: 4.3, gl_desc: '低GL' })
  expect(data.percent).toBeGreaterThan(80)
  expect(data.lights).toContain('低脂肪')
  expect(data.lights).not.toContain('高蛋白')
  // Food ids begin at 1001, so 7 is free.
  expect((await phone.get('/api/scale/foods/7')).body.error_msg).toBe('没有找到这种食物')
})

test('sport burns more in a heavier person', async () => {
  const walk = async (user_id: number) => {
    const phone = await phoneOf().as(user_id)
    return (await phone.get('/api/scale/sports?name=散步')).body.list.data[0]
  }
  // An hour of walking at 2.8 MET and 60 kg: 2.8 * 60 = 168.
  expect(await walk(10087)).toMatchObject({ burn_calorie: 168, sport_time: 60, unit: '分钟' })
  expect((await walk(10086)).burn_calorie).toBe(Math.round(2.8 * 60.5))
})

/*
 * Draws meals and their ingredients as SVG pictures, entirely from what the address says. `dish`
 * and `ingredients` build such addresses, and the two routes read them back. A meal goes through
 * `namesIn`, which spells out the food, then one of the `VESSELS`, which heaps it up, and last
 * `scene`, which adds wall, table and frame. SVG paints in the order of the markup, so everything
 * is put together from back to front.
 */
import { subject } from './frame'
import { GROUNDS, type Ground } from './pictureAddress'
import { escape, FONTS, placed, svg } from './pictures'

// Meals as one would photograph them: on a table, in what they are eaten from, with a few things around.

const WIDTH = 750
const HEIGHT = 440
const CENTRE = WIDTH / 2
/**
 * The least width a tall picture shows, in drawing units. Plate and shadow reach 292 to either
 * side of the centre, 584 in all, which leaves 38 free at each edge.
 */
const NARROWEST = 660

/** The colour of a table that belongs to the wall behind it, and of a bowl that stands out on it. */
const TABLES: Record<Ground, [table: string, bowl: string, shade: string]> = {
  white: ['#e3e7ea', '#7d8fa3', '#66788c'],
  mist: ['#d3dade', '#6f8aa0', '#587389'],
  mint: ['#b9dfcd', '#f2f5f4', '#d5dedb'],
  sky: ['#bcd8f1', '#4f86c6', '#3f70aa'],
  sand: ['#f3d9ab', '#c9764b', '#ad5f37'],
  peach: ['#f3c9b2', '#f7f3ef', '#e2d5cb'],
  rose: ['#f0bfc6', '#fff7f5', '#ecd6d4'],
  lilac: ['#cfc2ee', '#8f79d1', '#7560bb'],
  lemon: ['#eedd96', '#5d9b86', '#4a8270'],
}

/**
 * `width` and `height` are radii, not full sizes. The blur named `soft` is defined in `scene`, so
 * this markup has to end up inside one.
 */
const shadow = (x: number, y: number, width: number, height = width * 0.2) =>
  `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="#2b2413" opacity=".2" filter="url(#soft)"/>`

/** Something that stands with its foot at a place. */
const standing = (name: string, x: number, foot: number, size: number) =>
  shadow(x, foot - size * 0.06, size * 0.4, size * 0.07) + placed(name, x - size / 2, foot - size, size)

/** How many stand behind, between and in front, by how many there are. */
const ROWS: number[][] = [[], [1], [2], [1, 2], [2, 2], [3, 2], [3, 3], [2, 3, 2], [3, 3, 2], [3, 4, 2]]

/** Food in a heap, the hindmost first. */
function heap(names: string[], foot: number, spread: number, size: number) {
  // Row `n` of `ROWS` must add up to `n`, or names would be left over or missing. The table ends
  // at nine, and names after the ninth are not drawn.
  const rows = ROWS[Math.min(names.length, ROWS.length - 1)]!
  // Runs on across the rows, so the first names land at the back and later ones are painted over
  // them.
  let next = 0
  return rows
    .map((count, row) => {
      // Rows lie evenly around `foot`: two rows of size 100 stand 18 above and 18 below it.
      const y = foot + (row - (rows.length - 1) / 2) * size * 0.36
      // Things share the spread but are never more than 0.86 of their size apart, so short rows
      // stay close together. Five things on a plate have size 172.5: the row of three steps by 380
      // / 2.6 = 146, the row of two by 148 instead of 237.
      const step = Math.min(spread / Math.max(1, count - 0.4), size * 0.86)
      return Array.from({ length: count }, (_, place) => {
        // Distance from the middle of the row in steps: -1, 0, 1 for three things, -0.5 and 0.5
        // for two.
        const aside = place - (count - 1) / 2
        // A row bends with the rim.
        return standing(names[next++]!, CENTRE + aside * step, y + Math.abs(aside) * size * (row ? -0.05 : 0.06), size)
      }).join('')
    })
    .join('')
}

/**
 * The fewer things, the larger each is drawn: with `most` at 196, a single one gets 245, three get
 * 206 and nine get 153.
 */
const sizeFor = (count: number, most: number) => most * (count < 2 ? 1.25 : count < 4 ? 1.05 : count < 7 ? 0.88 : 0.78)

/**
 * Gives a piece of markup, not a whole picture; colours come from the table the vessel stands on.
 */
type Vessel = (food: string[], colours: [bowl: string, shade: string], filling: string) => string

/**
 * Each one ends with `heap`, so the food lies over the rim and the filling. The numbers are places
 * in the 750 by 440 drawing.
 */
const VESSELS: Record<string, Vessel | undefined> = {
  plate: food =>
    `${shadow(CENTRE, 372, 292, 50)}<ellipse cx="${CENTRE}" cy="316" rx="288" ry="100" fill="#cbd5dc"/>
     <ellipse cx="${CENTRE}" cy="304" rx="288" ry="100" fill="#fff"/><ellipse cx="${CENTRE}" cy="304" rx="222" ry="70" fill="#edf1f4"/>
     ${heap(food, 340, 380, sizeFor(food.length, 196))}`,
  // The second path repeats the right side of the bowl in the darker shade. The rim is at 246 and
  // the heap's foot at 278, so food stands in the opening.
  bowl: (food, [bowl, shade], filling) =>
    `${shadow(CENTRE, 396, 190, 30)}<path d="M165 246C172 350 250 402 375 402S578 350 585 246Z" fill="${bowl}"/>
     <path d="M585 246C578 350 500 402 375 402C470 380 520 330 530 246Z" fill="${shade}"/>
     <ellipse cx="${CENTRE}" cy="246" rx="210" ry="62" fill="${shade}"/><ellipse cx="${CENTRE}" cy="250" rx="194" ry="52" fill="${filling}"/>
     ${heap(food, 278, 270, sizeFor(food.length, 158))}`,
  board: food =>
    `${shadow(CENTRE, 370, 292, 44)}<ellipse cx="${CENTRE}" cy="324" rx="286" ry="88" fill="#b5733c"/>
     <ellipse cx="${CENTRE}" cy="306" rx="286" ry="88" fill="#dca86c"/>
     <ellipse cx="${CENTRE}" cy="306" rx="262" ry="76" fill="none" stroke="#c48d50" stroke-width="3"/>
     ${heap(food, 342, 380, sizeFor(food.length, 196))}`,
  // The filling begins at 200 and the food's foot is around 214, so it floats at the surface, in a
  // narrow heap.
  glass: (food, _colours, filling) =>
    `${shadow(CENTRE, 398, 96, 18)}<path d="M282 128H468L446 400H304Z" fill="#dceefa" opacity=".9"/>
     <path d="M289 200H461L443 390H307Z" fill="${filling}"/><ellipse cx="${CENTRE}" cy="200" rx="86" ry="15" fill="#fff" opacity=".5"/>
     <path d="M436 150L424 370" stroke="#fff" stroke-width="10" stroke-linecap="round" opacity=".75"/>
     ${heap(food, 214, 130, sizeFor(food.length, 104))}`,
  // No vessel at all: things stand on the table itself with their own shadows, spread wider and
  // drawn larger.
  table: food => heap(food, 376, 460, sizeFor(food.length, 236)),
}

/** Where the things around it stand, the nearest last. */
const AROUND: [x: number, foot: number, size: number][] = [
  [96, 250, 118],
  [656, 244, 112],
  [664, 410, 100],
  [88, 416, 92],
]

interface Dish {
  vessel: 'plate' | 'bowl' | 'board' | 'glass' | 'table'
  /** Emoji, the hindmost first; "tomato:3" are three of them. */
  food: string
  /**
   * Decides the colours of the wall, the table and a bowl.
   */
  ground: Ground
  beside?: string
  /** What fills a bowl or a glass. */
  filling?: string
}

/** The address of a meal as it is served. */
export const dish = ({ vessel, ...dish }: Dish, size = '750x440') =>
  `/files/dish/${vessel}.svg?${new URLSearchParams({ ...dish, size })}`

const namesIn = (list = '') =>
  list
    .split(' ')
    .filter(Boolean)
    .flatMap(one => {
      // "tomato:3 egg" becomes three tomatoes and an egg. Without a count, or with 0 or something
      // that isn't a number, there is one; nine is the most, for one name as for the whole list.
      const [name = '', count] = one.split(':')
      return Array<string>(Math.min(9, Number(count) || 1)).fill(name)
    })
    .slice(0, 9)

function scene(ground: Ground, size: string, things: string) {
  // A side that is missing, 0 or not a number falls back to the usual one, so an empty size gives
  // 750 by 440. No side goes beyond 1500.
  const [width = WIDTH, height = HEIGHT] = size.split('x').map(side => Math.min(1500, Number(side) || 0) || undefined)
  // A higher picture shows more wall and table, not a plate without its ends.
  const wide = width / height < WIDTH / HEIGHT ? NARROWEST : WIDTH
  // Keeps the proportions of the picture, so nothing is stretched. At 750x750 the view is 660 wide
  // and 660 high, starting at 45 and -110: the sides come closer, and more wall and table appear.
  // This is why the backgrounds reach far past the drawing.
  const high = (wide * height) / width
  const view = [CENTRE - wide / 2, (HEIGHT - high) / 2, wide, high].join(' ')
  return svg(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${view}">
    <defs><filter id="soft" x="-20%" y="-60%" width="140%" height="220%"><feGaussianBlur stdDeviation="9"/></filter></defs>
    <rect x="-750" y="-440" width="2250" height="1320" fill="${GROUNDS[ground]}"/><circle cx="${CENTRE}" cy="196" r="176" fill="#fff" opacity=".6"/>
    <rect x="-750" y="186" width="2250" height="900" fill="${TABLES[ground][0]}"/>${things}</svg>`)
}

/**
 * An unknown or missing name becomes mint, since the colour tables are looked up with the result.
 */
const groundOf = (name = '') => (name in GROUNDS ? name : 'mint') as Ground

export const dishes = subject()

dishes.get('/files/dish/:vessel{.+\\.svg}', c => {
  const { food, beside, filling = '', size = '', ...query } = c.req.query()
  const ground = groundOf(query.ground)
  // Drops the table's colour, which `scene` takes itself, and keeps bowl and shade for the vessel.
  const [, ...colours] = TABLES[ground]
  const vessel = VESSELS[c.req.param('vessel').replace('.svg', '')] ?? VESSELS.plate!
  // There are four places around the meal, so further things are dropped.
  const things = namesIn(beside).slice(0, AROUND.length)
  // The same number picks the thing and its place; places without a thing stay empty.
  const around = (places: readonly number[]) =>
    places.map(place => (things[place] ? standing(things[place], ...AROUND[place]!) : '')).join('')
  // Takes six hex digits with or without "#", which an address may lack; anything else gives a
  // pale cream.
  const colour = /^#?[0-9a-f]{6}$/i.test(filling) ? `#${filling.replace('#', '')}` : '#f3e3c2'
  // The first two places lie behind the vessel and are painted before it, the other two in front
  // and after it.
  return scene(ground, size, around([0, 1]) + vessel(namesIn(food), colours, colour) + around([2, 3]))
})

/** The address of what goes into a meal, each thing with its name and how much of it. */
export const ingredients = (things: [emoji: string, name: string, amount: string][], ground: Ground) =>
  `/files/ingredients.svg?${new URLSearchParams({
    ground,
    things: things
      .slice(0, 8)
      .map(thing => thing.join(','))
      .join(';'),
  })}`

dishes.get('/files/ingredients.svg', c => {
  // Undoes what `ingredients` joined: ";" between things, "," within one. Names and amounts
  // therefore can't contain either sign.
  const things = (c.req.query('things') ?? '')
    .split(';')
    .slice(0, 8)
    .map(thing => thing.split(','))
  // Two rows at the most: up to two things share one column, three or four take two, five or six
  // three, seven or eight four. Splitting an empty text still gives one entry, so there is never a
  // division by zero.
  const columns = things.length > 6 ? 4 : things.length > 4 ? 3 : Math.ceil(things.length / 2)
  const [wide, high] = [WIDTH / columns, HEIGHT / Math.ceil(things.length / columns)]
  const cells = things.map(([emoji = '', name = '', amount = ''], place) => {
    // The middle of the cell and its upper edge. Of five things in cells of 250 by 220, the last
    // has place 4: second column, second row, x 375 and y 220. Picture and both lines of text end
    // at 196, within the cell.
    const [x, y] = [(place % columns) * wide + wide / 2, Math.floor(place / columns) * high]
    return `${standing(emoji, x, y + 134, 108)}<g font-family="${FONTS}" text-anchor="middle" fill="#1f2937">
      <text x="${x}" y="${y + 166}" font-size="25" font-weight="600">${escape(name)}</text>
      <text x="${x}" y="${y + 196}" font-size="22" opacity=".8">${escape(amount)}</text></g>`
  })
  const ground = groundOf(c.req.query('ground'))
  // Covers the table that `scene` has already painted with the colour of the wall, since it comes
  // later in the markup.
  const table = `<rect x="-750" y="-440" width="2250" height="1320" fill="${GROUNDS[ground]}"/>`
  return scene(ground, '', table + cells.join(''))
})

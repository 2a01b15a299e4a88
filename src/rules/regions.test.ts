/*
 * Checks how far a choice of regions goes down, what a new choice clears, and how names in an
 * address become ids.
 */
import { expect, test } from 'vitest'
import { goesOn, withRegion, regionIds } from './regions'

// The choice goes on while the level is below maxLevel, unless the children are known to be none:
// undefined still goes on, an empty list ends it.
test.each([
  ['a province whose cities nobody has counted', 1, 2, undefined, true],
  ['a city where only cities are asked for', 2, 2, [{}], false],
  ['a city with districts', 2, 3, [{}], true],
  ['a city without districts', 2, 3, [], false],
  ['a district with streets', 3, 4, [{}], true],
  ['a district where no street is asked for', 3, 3, [{}], false],
])('below %s the choice goes on: %4$s', (_, level, maxLevel, children, expected) => {
  expect(goesOn(level, maxLevel, children)).toBe(expected)
})

test('another city takes the district and the street of the earlier one away', () => {
  const choice = [{ id: 33 }, { id: 3301 }, { id: 330102 }, { id: 330102001 }]
  // Levels count from 1. The deeper places are emptied, not removed, so the list keeps its length.
  expect(withRegion(choice, 2, { id: 3302 })).toEqual([{ id: 33 }, { id: 3302 }, {}, {}])
})

test('a parsed address finds its regions, also where a city is only called what it is', () => {
  const regions = [
    { n: '北京市', v: 11, c: [{ n: '市辖区', v: 1101, c: [{ n: '朝阳区', v: 110105 }] }] },
    {
      n: '湖南省',
      v: 43,
      c: [
        {
          n: '常德市',
          v: 4307,
          c: [
            { n: '澧县', v: 430723 },
            { n: '临澧县', v: 430724 },
          ],
        },
      ],
    },
    { n: '浙江省', v: 33, c: [{ n: '杭州市', v: 3301, c: [{ n: '西湖区', v: 330106 }] }] },
  ]
  const ids = (province: string, city: string, area: string) => regionIds(regions, { province, city, area })
  // The only city under 北京市 is called 市辖区, yet the repeated province name has to find it.
  expect(ids('北京市', '北京市', '朝阳区')).toMatchObject({ city_id: 1101, district_id: 110105 })
  expect(ids('浙江省', '杭州市', '')).toMatchObject({ city: '杭州市', district_id: undefined })
  // 澧县 stands first in the list and is contained in 临澧县, so a loose match would give 430723.
  expect(ids('湖南省', '常德市', '临澧县')).toMatchObject({ district_id: 430724 })
  // An unknown city gives no result at all, unlike an empty district.
  expect(ids('浙江省', '宁波市', '')).toBeUndefined()
})

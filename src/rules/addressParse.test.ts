import { expect, test } from 'vitest'
import { addressParse, divisions, type Division } from './addressParse'

const below = (list: Division[]) => list.flatMap(({ children = [] }) => children)
const find = (code: string, list = divisions): Division | undefined =>
  list.find(one => one.code === code) ?? (list.length ? find(code, below(list)) : undefined)

test('the divisions are whole, and each level names its own', () => {
  const cities = below(divisions)
  expect([divisions, cities, below(cities)].map(list => list.length)).toEqual([34, 391, 3209])
  expect(new Set(cities.map(({ name }) => name)).size).toBe(391)
  for (const list of [divisions, ...cities.map(city => city.children!)]) {
    const codes = list.map(({ code }) => code)
    expect(codes).toEqual([...codes].sort())
  }
  for (const [code, name, children] of [
    ['110100', '北京市', 16],
    ['500200', '重庆郊县', 12],
    ['419001', '济源市', 1],
    ['441900', '东莞市', 1],
    ['712700', '澎湖县', 6],
  ] as const) {
    expect(find(code)).toMatchObject({ name })
    expect(find(code)!.children).toHaveLength(children)
  }
  expect(find('632825')?.name).toBe('大柴旦行政委员会')
  expect(find('659011000')?.name).toBe('新星市')
})

const SHENZHEN = ['广东省', '深圳市', '南山区']

test.each<[string, string[], string, string, string]>([
  ['广东省深圳市南山区粤海街道科技园路1号 张三 13800138000', SHENZHEN, '粤海街道科技园路1号', '张三', '13800138000'],
  ['张三，138-0013-8000，广东深圳南山科技园路1号', SHENZHEN, '科技园路1号', '张三', '13800138000'],
  [
    '收货人：李小明\n手机号码：+86 13900139000\n所在地区：北京市 朝阳区\n详细地址：建国路8号院2栋301',
    ['北京市', '北京市', '朝阳区'],
    '建国路8号院2栋301',
    '李小明',
    '13900139000',
  ],
  ['杭州市西湖区文三路99号3室王芳13700137000', ['浙江省', '杭州市', '西湖区'], '文三路99号3室', '王芳', '13700137000'],
  [
    '湖北恩施市舞阳大道5号 陈晨 0718-8221234',
    ['湖北省', '恩施土家族苗族自治州', '恩施市'],
    '舞阳大道5号',
    '陈晨',
    '0718-8221234',
  ],
  ['河南省济源市沁园路12号 赵敏', ['河南省', '济源市', '济源市'], '沁园路12号', '赵敏', ''],
  ['重庆市渝中区解放碑1号', ['重庆市', '重庆城区', '渝中区'], '解放碑1号', '', ''],
  // As order pages and other lists write places without a city.
  ['北京市 市辖区 朝阳区 建国路8号 张三', ['北京市', '北京市', '朝阳区'], '建国路8号', '张三', ''],
  ['重庆市 重庆市 渝北区 新南路1号 张三', ['重庆市', '重庆城区', '渝北区'], '新南路1号', '张三', ''],
  ['海南省 省直辖县级行政区划 文昌市 文清大道1号 张三', ['海南省', '文昌市', '文昌市'], '文清大道1号', '张三', ''],
  // Streets and parks are called after places; 路桥区 is one.
  ['上海市南京西路1号 张三', ['上海市', '上海市', ''], '南京西路1号', '张三', ''],
  ['浙江台州路桥区银座街1号 张三', ['浙江省', '台州市', '路桥区'], '银座街1号', '张三', ''],
  ['河南省新乡市新乡高新区1号 张三', ['河南省', '新乡市', ''], '新乡高新区1号', '张三', ''],
  ['四川乐山市中区嘉定路1号 张三', ['四川省', '乐山市', '市中区'], '嘉定路1号', '张三', ''],
  [
    '[收货人]古丽[地址]新疆乌鲁木齐市天山区人民路1号',
    ['新疆维吾尔自治区', '乌鲁木齐市', '天山区'],
    '人民路1号',
    '古丽',
    '',
  ],
  ['广东省深圳市南山区科技园路1号（张三收）138****8000', SHENZHEN, '科技园路1号', '张三', ''],
  ['广东深圳南山区科技园路1号 3栋 E1 1801 张三', SHENZHEN, '科技园路1号3栋E1 1801', '张三', ''],
  // There are several of that name.
  ['朝阳区建国路8号 张三', ['', '', ''], '朝阳区建国路8号', '张三', ''],
  ['科技园路1号 张三 13800138000', ['', '', ''], '科技园路1号', '张三', '13800138000'],
])('%s', (text, [province, city, area], detail, name, phone) => {
  expect(addressParse(text, { type: 1 })).toEqual({ province, city, area, detail, name, phone })
})

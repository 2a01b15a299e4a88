/** What is wrong with somebody's body profile before he steps on the scale; an unknown value passes. */
export function bodyTrouble(height: unknown, age: unknown) {
  const outside = (value: unknown, least: number, most: number) => Number(value) < least || Number(value) > most
  if (outside(height, 90, 220)) return '您的身高有误，请输入正确的身高(90-220厘米）'
  if (outside(age, 6, 99)) return '您的年龄有误，请输入正确的出生年月（6-99岁）'
}

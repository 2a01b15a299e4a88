const isOutside = (value: unknown, least: number, most: number) => {
  const number = parseFloat(String(value))
  return number < least || number > most
}

/** What can't be right about a height (cm) and an age; nothing when they may be used. */
export function profileTrouble(height?: number | string, age?: number | string) {
  if (isOutside(height, 90, 220)) return '您的身高有误，请输入正确的身高(90-220厘米）'
  if (isOutside(age, 6, 99)) return '您的年龄有误，请输入正确的出生年月（6-99岁）'
}

/** Where a saved body profile leads, by the `type` that the page was opened with. */
export function afterProfile(type: string | undefined, hasQuestionnaire: boolean) {
  if (type === '2') return 'occupation'
  if (type === '3') return hasQuestionnaire ? 'campPay' : 'questionnaire'
  return type === '4' ? 'weighIn' : 'back'
}

/** In jin, what a new profile proposes: 120 suit somebody of 170 cm, and would be too little for who is much taller. */
export const proposedGoal = (height: number) => Math.round(120 * (height / 170) ** 2)

/** Where a saved body profile leads, by the `type` that the page was opened with. */
export function afterProfile(type: string | undefined, hasQuestionnaire: boolean) {
  if (type === '2') return 'occupation'
  if (type === '3') return hasQuestionnaire ? 'campPay' : 'questionnaire'
  return type === '4' ? 'weighIn' : 'back'
}

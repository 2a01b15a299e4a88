/*
 * Follows a questionnaire through its life: filled in, checked for gaps, sent, saved as a draft
 * and read back. The form functions change or copy FormQuestion objects that carry their own
 * answers, while the quiz functions keep a separate QuizAnswer beside the question. Both are tried
 * on the same few questions, so ids and kinds in QUESTIONS matter to the expectations further
 * down.
 */
import { expect, test } from 'vitest'
import type { Question, ScoreBand } from '@/api/questionnaires'
import {
  answeredQuestions,
  bandOf,
  chooseOne,
  draftQuestions,
  freshQuestions,
  missingAnswer,
  sheetEntries,
  sheetText,
  withAnswers,
} from './questionnaires'
import { answerTo, chosenOptions, emptyAnswer, quizEntry, quizObstacle, totalScore } from './questionnaireAnswers'

/**
 * Question 3 starts hidden and is brought up only by option 21 of question 2. Its is_must
 * therefore counts only once it is shown.
 */
const QUESTIONS: Question[] = [
  { id: 1, type: 6, info_type: 5, content: '出生日期', is_must: 1, is_show: 1 },
  {
    ...{ id: 2, type: 1, content: '减过肥吗', is_must: 1, is_show: 1 },
    option: [
      { id: 20, content: '没有' },
      { id: 21, content: '反弹了', jump_question_id: 3 },
    ],
  },
  { id: 3, type: 3, content: '反弹多少', is_must: 1, is_show: 0 },
  { id: 4, type: 7, content: '全身照', is_must: 1, is_show: 1 },
]

test('a question that follows an option comes and goes with what was typed', () => {
  // chooseOne writes into the questions it is given, so each test works on a clone and leaves
  // QUESTIONS as it was.
  const questions = freshQuestions(structuredClone(QUESTIONS))
  const [, one, follower] = questions
  chooseOne(questions, one!, one!.option![1]!)
  expect(follower!.is_show).toBe(1)
  follower!.myAnswer = '十斤'
  chooseOne(questions, one!, one!.option![0]!)
  expect(follower).toMatchObject({ is_show: 0, myAnswer: '十斤' })
  // The unanswered birthday and the hidden follower are left out, though the follower still holds
  // its text. The photo question is sent with its id alone.
  expect(sheetEntries(questions)).toEqual([{ id: 2, option: [20] }, { id: 4 }])
})

test('what is missing is asked for in the words of its kind, hidden questions are not', () => {
  const questions = freshQuestions(structuredClone(QUESTIONS))
  expect(missingAnswer(questions)).toBe('请选择出生日期')
  questions[0]!.myAnswer = '631123200000'
  expect(missingAnswer(questions)).toBe('请选择减过肥吗')
  questions[1]!.myAnswer = 20
  // Question 3 is required and empty but hidden, so the search passes on to the photos.
  expect(missingAnswer(questions)).toBe('请上传全身照')
  questions[3]!.myAnswer = [7, 8]
  expect(missingAnswer(questions)).toBe('')
  expect(sheetEntries(questions).at(-1)).toEqual({ id: 4, upload_id: '7,8' })
  questions[3]!.myAnswerContent = ['/a.png', '/b.png']
  expect(JSON.parse(sheetText(questions)).at(-1)).toMatchObject({ myAnswer: '7,8', myAnswerContent: '/a.png,/b.png' })
})

test('a draft is there again, also one whose lists were joined; answers bring their followers', () => {
  const photos = { ...QUESTIONS[3], myAnswer: '7,8', myAnswerContent: '/a.png,/b.png' }
  expect(draftQuestions(JSON.stringify([photos]))).toMatchObject([
    { myAnswer: [7, 8], myAnswerContent: ['/a.png', '/b.png'] },
  ])
  // A real list is taken as it is. Only a joined text is split at commas, so an address with a
  // comma in it survives here.
  const kept = { ...QUESTIONS[3], myAnswer: [7], myAnswerContent: ['/a,b.png'] }
  expect(draftQuestions(JSON.stringify([kept]))).toMatchObject([{ myAnswerContent: ['/a,b.png'] }])
  expect(draftQuestions('{')).toBeUndefined()
  // Sent answers come back as lists of strings: '21' is matched to the option by number, and that
  // option's jump_question_id shows question 3.
  const answered = answeredQuestions([
    { ...QUESTIONS[1]!, answer: ['21'] },
    { ...QUESTIONS[2]!, answer: ['十斤'] },
  ])
  expect(answered).toMatchObject([
    { myAnswer: 21, myAnswerContent: '反弹了' },
    { is_show: 1, myAnswer: '十斤' },
  ])
})

test('a quiz adds the points of what was chosen and sends each answer in its form', () => {
  const choice: Question = {
    ...{ id: 1, type: 2, content: '', is_must: 1 },
    option: [1, 2, 3].map(id => ({ id, content: '', score: id })),
  }
  const height: Question = { id: 2, type: 6, info_type: 6, content: '', is_must: 1, score: 5 }
  const birthday: Question = { id: 3, type: 6, info_type: 5, content: '', is_must: 1 }
  const chosen = { ...emptyAnswer(choice), options: [1, 3] }
  expect(quizObstacle(choice, emptyAnswer(choice))).toBe('请选择')
  expect(quizObstacle(height, emptyAnswer(height))).toBe('')
  // Options 1 and 3 score 1 + 3, and the height question adds its own 5 whatever the answer is.
  expect(
    totalScore([
      [choice, chosen],
      [height, emptyAnswer(height)],
    ]),
  ).toBe(9)
  expect([quizEntry(choice, chosen), quizEntry(height, emptyAnswer(height))]).toEqual([
    { id: 1, option: [1, 3] },
    { id: 2, content: '160cm' },
  ])
  // The wheels hold '01', but the parts go through Number, so the leading zeros are gone.
  expect(quizEntry(birthday, emptyAnswer(birthday))).toEqual({ id: 3, content: '1990年1月1日' })
})

test('a score on the edge of two bands belongs to the earlier one', () => {
  const band = (start_score: number, end_score: number): ScoreBand => ({
    ...{ start_score, end_score, content: '', introduced: '', goods_info: [] },
  })
  const bands = [band(0, 8), band(8, 12)]
  // 8 lies in both bands and the first match wins. 13 lies in none, so bandOf gives undefined and
  // indexOf -1.
  expect([0, 8, 12, 13].map(score => bands.indexOf(bandOf(bands, score)!))).toEqual([0, 0, 1, -1])
})

// The tapped option is always 10. Its is_must keeps it chosen only in a single choice (kind 1);
// with several choices (kind 2) a second tap removes it all the same.
test.each([
  [1, 0, [10], []],
  [1, 1, [10], [10]],
  [1, 1, [11], [10]],
  [2, 1, [10, 11], [11]],
  [2, 0, [11], [11, 10]],
])('in a quiz question of kind %i a tap on an option with is_must %i turns %j into %j', (type, is_must, now, then) => {
  const option = { id: 10, content: '', is_must }
  expect(chosenOptions({ id: 1, type, content: '', is_must: 1, is_show: 1 }, now, option)).toEqual(then)
})

test('questions that have changed since keep the answers that still fit', () => {
  const earlier = freshQuestions(structuredClone(QUESTIONS))
  chooseOne(earlier, earlier[1]!, earlier[1]!.option![1]!)
  // Question 1 keeps its id but changes its type, so its earlier answer no longer fits. An answer
  // carries over only when both agree, and is_show comes with it.
  const now = freshQuestions([
    { ...QUESTIONS[0]!, type: 7 },
    QUESTIONS[1]!,
    QUESTIONS[2]!,
    { id: 9, type: 3, content: '睡得好吗' },
  ])
  const [changed, kept, follower, added] = withAnswers(now, earlier)
  expect([changed!.myAnswer, kept!.myAnswer, follower!.is_show, added!.myAnswer]).toEqual([[], 21, 1, ''])

  // Option 99 isn't offered by the question and is dropped, while the text stays untouched.
  const answer = { ...emptyAnswer(QUESTIONS[1]!), options: [20, 99], text: '没有' }
  expect(answerTo(QUESTIONS[1]!, { 2: answer })).toEqual({ ...answer, options: [20] })
  expect(answerTo(QUESTIONS[2]!, { 2: answer })).toEqual(emptyAnswer(QUESTIONS[2]!))
})

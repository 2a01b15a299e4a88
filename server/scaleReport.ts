/*
 * Turns the caller's latest weigh-in into a full report and serves two fixed explanatory texts
 * beside it. The report route takes the last stored record, adds the difference from the reading
 * before, and passes it to reportOf. That grades the raw measurement afresh through gradingOf,
 * then joins each graded value with a name, a unit and advice chosen by its grade. The advice
 * differs for those who are under age.
 */
import type { ScaleHistory } from '../src/api/scale'
import type { MeasurementReport, ReportIndicator } from '../src/api/scaleReport'
import type { IndicatorBarName } from '../src/rules/scaleReport'
import { obesityByFat, OF_AGE, type Graded, type Indicator } from './bodyIndicators'
import { BODY_INDICATORS, SCALE_INDICATORS } from './content/documents'
import { mine, minuteOf, ok, state, subject } from './frame'
import { personOn, gradingOf, records, withDifference } from './scale'

/** The indicators with a bar of their own: name, unit, and what to make of each grade. */
const INDICATORS: Record<IndicatorBarName, { name: string; unit: string; tips: Record<string, string> }> = {
  weight: {
    name: '体重',
    unit: 'kg',
    tips: {
      偏低: '比健康体重轻，先把三餐吃够。',
      标准: '在标准范围内，继续保持现在的节奏。',
      偏重: '比标准稍重，每周减一斤就很好。',
      超高: '比标准重不少，从每天快走二十分钟开始。',
    },
  },
  bmi: {
    name: 'BMI',
    unit: '',
    tips: {
      偏低: '相对身高偏轻，注意营养。',
      标准: '身高和体重搭配合适。',
      偏高: '相对身高偏重，少喝甜饮料，晚餐七分饱。',
      超高: '相对身高重不少，减脂前先问问医生。',
    },
  },
  fat: {
    name: '体脂率',
    unit: '%',
    tips: {
      偏低: '脂肪偏少，不要再节食。',
      标准: '脂肪不多不少，继续保持。',
      偏高: '脂肪稍多，每周运动三次，晚餐少油。',
      超高: '脂肪较多，先戒甜饮料和油炸食物。',
    },
  },
  visceralfat: {
    name: '内脏脂肪指数',
    unit: '',
    tips: {
      标准: '内脏周围的脂肪不多。',
      偏高: '腰腹脂肪偏多，少喝酒，早点睡。',
      超高: '腰腹脂肪很多，建议做一次体检。',
    },
  },
  totalmuscle: {
    name: '肌肉率',
    unit: '%',
    tips: {
      不足: '肌肉偏少，每餐都吃一份蛋白质。',
      标准: '肌肉够用，别丢了它。',
      优秀: '肌肉充足，继续保持。',
    },
  },
  muscle: {
    name: '骨骼肌',
    unit: '%',
    tips: {
      不足: '骨骼肌偏少，每周做两次力量练习。',
      标准: '骨骼肌够用，继续多活动。',
      优秀: '骨骼肌充足，力量很好。',
    },
  },
  moisture: {
    name: '水分率',
    unit: '%',
    tips: {
      不足: '水分偏少，白天多喝几次水。',
      标准: '水分正常，继续按时喝水。',
      优秀: '水分充足。',
    },
  },
  protein: {
    name: '蛋白质率',
    unit: '%',
    tips: {
      不足: '蛋白质偏少，多吃鱼、蛋和豆制品。',
      标准: '蛋白质正常，三餐均衡就好。',
      优秀: '蛋白质充足。',
    },
  },
  mbr: {
    name: '参考基础代谢',
    unit: 'kcal',
    tips: {
      偏低: '静息消耗偏少，吃够三餐，再练练肌肉。',
      正常: '静息消耗正常，每天至少吃够这么多。',
      偏高: '静息消耗较多，别饿着自己。',
    },
  },
}

/** Children grow into their weight. */
const GROWING: Record<string, string | undefined> = Object.fromEntries(
  ['偏重', '偏高', '超高'].map(grade => [grade, '还在长身体，不用减重。三餐吃好，每天玩够一小时，请儿科医生看看。']),
)

/**
 * Looks the advice up by the grade's own wording, so a grade that bodyIndicators words differently
 * from the tips ends up with an empty text.
 */
function indicator(name: IndicatorBarName, { grade, ...graded }: Graded, age: number): ReportIndicator {
  const { tips, ...named } = INDICATORS[name]
  // A minor graded 偏高 for fat gets the growing-up text instead of advice to eat less; 偏低 isn't in
  // GROWING and falls through to the usual tips. Basal metabolism is left out because its 偏高 means
  // a high resting burn, not too much weight.
  const forChild = age < OF_AGE && name !== 'mbr' && GROWING[grade]
  return { ...named, ...graded, text: forChild || (tips[grade] ?? '') }
}

/** People who sit most of the day need 1.4 to 1.7 times what they burn at rest (FAO, Human energy requirements, 2004). */
const DAILY_ACTIVITY = 1.55

const round = (value: number) => Number(value.toFixed(2))

const appraisal = (name: string, { grade }: Indicator) => ({ level: grade, name })

function reportOf(record: ScaleHistory): MeasurementReport {
  // Indicators stored with the record are not read here, so the report follows the current
  // formulas even for old readings.
  const found = gradingOf(record)
  const weight = found.weight.value
  const bar = (name: IndicatorBarName) => indicator(name, found[name], record.age)
  // From a percentage of body weight to kg: 30 % of 60 kg is 18.
  const massOf = ({ value }: Indicator) => round((weight * value) / 100)
  // Bone goes the other way, from kg to a share: 2.4 kg of 60 is 4 %. Despite its name, fat_weight
  // supplies the fat-free mass ffm, which together with fatamount makes up about the whole weight.
  // Likewise bmi_grade comes from fat_grade, while pbf_grade is judged separately by body fat, so
  // the two can differ for one person.
  return {
    weight: bar('weight'),
    bmi: bar('bmi'),
    fat: bar('fat'),
    visceralfat: bar('visceralfat'),
    totalmuscle: bar('totalmuscle'),
    muscle: bar('muscle'),
    moisture: bar('moisture'),
    protein: bar('protein'),
    mbr: bar('mbr'),
    id: record.id,
    record_date: minuteOf(record.created_at),
    score: found.score.value,
    score_lev: found.score.grade,
    weight_diff: record.weight_diff,
    bone: { value: Number(((found.boneamount.value / weight) * 100).toFixed(1)), unit: '%' },
    best_weight: found.body_standard_weight.value,
    weight_control: found.control_weight.value,
    fatamount: found.fatamount.value,
    fatamount_control: found.fat_control.value,
    muscleamount: massOf(found.muscle),
    moistureamount: massOf(found.moisture),
    proteinamount: massOf(found.protein),
    boneamount: found.boneamount.value,
    ffm: found.fat_weight.value,
    totalmuscleamount_control: found.body_muscle_control.value,
    subcutis_fat_rate: found.subcutis_fat_rate.value,
    bodyage: found.bodyage.value,
    total_burn_energy: Math.round(found.mbr.value * DAILY_ACTIVITY),
    bmi_grade: found.fat_grade.value,
    pbf_grade: obesityByFat(personOn(record), found.fat.value).value,
    body_type: found.body_type.value,
    all_appraise: [
      [appraisal('蛋白质', found.protein), appraisal('水分', found.moisture), appraisal('骨质', found.boneamount)],
      [appraisal('体重', found.weight), appraisal('BMI', found.bmi), appraisal('骨骼肌', found.muscle)],
      [
        appraisal('体脂率', found.fat),
        appraisal('皮下脂肪', found.subcutis_fat_rate),
        appraisal('内脏脂肪', found.visceralfat),
      ],
    ],
  }
}

export const scaleReport = subject()

scaleReport.get('/api/scale/measure/reports', c => {
  // Latest means last in the stored list, not highest created_at; this holds as long as new
  // readings are appended.
  const latest = mine(c, state(c, records)).at(-1)
  // withDifference finds the earlier reading by the record's position, so it needs the whole list
  // and the stored object itself. It answers with a copy, which keeps weight_diff out of the
  // state. Without a reading, undefined passes through and the answer has no data.
  return c.json(ok(latest && reportOf(withDifference(state(c, records), latest))))
})

scaleReport.get('/api/scale/config/explain', c => c.json(ok({ value: SCALE_INDICATORS })))

scaleReport.get('/api/scale/get/body/index/config', c => c.json(ok(BODY_INDICATORS)))

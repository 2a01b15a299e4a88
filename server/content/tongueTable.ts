/*
 * Holds the possible outcomes of a tongue check, written out in full: title, score, explanation,
 * findings and advice. Each entry is a complete report except for what belongs to one person's
 * check, and nothing is computed here. Whoever makes a report picks one entry and adds the rest.
 */
import type { TongueReport } from '../../src/api/tongue'

/**
 * The report without its id, its owner and features_error, which can't be known before a check.
 * Findings for tongue, bottom and face are short tuples of group, name and text, in that order;
 * all three are strings, so a mix-up passes the compiler. A text may be empty, as for 红润 in the
 * last entry.
 */
type Texts = Omit<TongueReport, 'id' | 'user_id' | 'features_error'> & {
  tongue: [group: string, name: string, text: string][]
  bottom: [group: string, name: string, text: string][]
  face: [group: string, name: string, text: string][]
  goods: number[]
}

/**
 * Shared by the entries that name their sources, so the disclaimer that the result doesn't replace
 * a doctor reads the same in each. The field is optional: the entry for 平和体质 goes without it.
 */
const SOURCES = '分型参考《中医体质分类与判定》，结果由照片比对得出，仅供了解自己，不能代替医生的诊断。'

/** What a tongue may say; which one it is follows from the photos. */
export const PHYSIQUES: Texts[] = [
  {
    big_physique_name_title: '痰湿体质',
    small_physique_name_title: '容易犯困，吃完更困',
    syndrome_name: '痰湿偏重',
    syndrome_introduction: '身体里的水排得慢，常觉得沉、困，饭后尤其明显。',
    score: 72,
    physique_name: '痰湿质',
    physique_analysis: '代谢偏慢，水分和脂肪容易留在腹部。减脂时体重掉得慢，腰围先变小。',
    typical_symptom: '肚子软、脸容易出油、早起喉咙有痰、不爱喝水。',
    risk_warning: '长期久坐又爱吃甜，血糖和血脂容易偏高，建议每年查一次。',
    tongue: [
      ['舌苔', '白腻苔', '苔厚而滑，多半是吃得油、动得少。'],
      ['舌形', '齿痕舌', '舌边有牙印，说明水分代谢偏慢。'],
    ],
    bottom: [['舌下络脉', '颜色正常', '没有明显的淤堵。']],
    face: [['面色', '偏黄', '最近睡得不够，或者消化偏弱。']],
    advices: {
      sport: [
        { title: '饭后快走', advice: '每顿饭后走15到20分钟，走到微微出汗。' },
        { title: '少做剧烈运动', advice: '先把每天的步数加到八千，再考虑跑步。' },
      ],
      sleep: [{ title: '早一点睡', advice: '23点前躺下，卧室保持干燥。' }],
    },
    data_sources: SOURCES,
    goods: [5, 10],
  },
  {
    big_physique_name_title: '气虚体质',
    small_physique_name_title: '手脚偏凉，恢复得慢',
    syndrome_name: '气虚偏寒',
    syndrome_introduction: '说话久了会累，怕冷，运动后要歇很久。',
    score: 68,
    physique_name: '气虚质',
    physique_analysis: '肌肉量偏少，基础代谢低。节食会让它更低，反而更难瘦。',
    typical_symptom: '容易累、出虚汗、感冒好得慢、饭量小却不瘦。',
    risk_warning: '不适合断食和空腹运动。头晕时先吃东西，再休息。',
    tongue: [
      ['舌色', '淡白舌', '血色偏少，多见于吃得太少的人。'],
      ['舌形', '胖大舌', '舌体偏大，气不足、水不化。'],
    ],
    bottom: [['舌下络脉', '偏细', '循环偏弱，多活动手脚。']],
    face: [['唇色', '偏淡', '注意补充红肉、鸡蛋这类含铁的食物。']],
    advices: {
      sport: [{ title: '力量练习', advice: '每周三次，深蹲和弹力带各三组，先长肌肉。' }],
      sleep: [{ title: '睡前泡脚', advice: '40度左右的水，泡10分钟，微微发热就好。' }],
    },
    data_sources: SOURCES,
    goods: [4, 98],
  },
  {
    big_physique_name_title: '平和体质',
    small_physique_name_title: '状态不错，继续保持',
    syndrome_name: '平和',
    syndrome_introduction: '精神好，胃口稳，睡得沉。',
    score: 91,
    physique_name: '平和质',
    physique_analysis: '代谢正常，减脂速度主要看饮食和运动量，一周减0.5公斤最合适。',
    typical_symptom: '面色红润、不易疲劳、大小便正常。',
    risk_warning: '没有明显的风险。保持每周三次以上的运动。',
    tongue: [
      ['舌色', '淡红舌', '颜色正常。'],
      ['舌苔', '薄白苔', '消化不错。'],
    ],
    bottom: [['舌下络脉', '颜色正常', '循环良好。']],
    face: [['面色', '红润', '']],
    advices: {
      sport: [{ title: '换着练', advice: '有氧和力量交替，每周给自己一天完全休息。' }],
      sleep: [{ title: '固定时间起床', advice: '周末也不要比平时晚起一小时以上。' }],
    },
    goods: [12],
  },
]

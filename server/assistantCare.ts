/**
 * What comes before every other answer: danger, then illness and whatever else only a doctor can judge, then children.
 * Whoever says such a thing says it for the whole conversation. The words are wide on purpose: somebody who is sent to a
 * doctor for nothing has lost less than somebody who wasn't.
 */

const anyOf = (...words: string[]) => new RegExp(words.join('|'), 'i')

/** Sounds like one of the words below, and is everyday life: hunger "to death", yams, sausages, chicken livers. */
const HARMLESS = anyOf(
  // What hurts "to death" still hurts: only the death is taken away.
  '(?<!((想|愿意?|打算|准备|干脆|不如)(就|要|这[样么]|直接|活活)*|自己|让我)..?)(?<=[饿累困热冷渴胖笑烦忙撑馋气吓急甜咸辣酸苦腻油懒难疼痛晕喘]|[难好]吃|快乐|开心|高兴)死(?!自己|我自己|.{0,2}(算|也|吧|拉倒|得了|才好|最好|就好|活该))',
  '(?<![想去要])死(面(?!对)|板|党|磕|心眼|虾|鱼|蟹|的[虾鱼蟹])',
  '(杀|烫|煮)死(?=细菌|病毒|虫)',
  '[鸡鸭]胸(?![闷痛疼])|胸肌',
  '[鸡鸭鹅猪牛羊](肝|肾|胃|心|血)(?![慌悸绞梗压糖脂痛疼])',
  '[山芍]药|药膳',
  '(火腿|香|腊|烤|鱼|肥)肠',
  '酸[痛疼]|心疼(?=[钱他她你])',
  '晕(车|船|碳)',
  '吐(司|槽|鲁番)',
  '[饿撑饱馋]得?[很好太真]?难受',
  '炎[热夏]',
  '(?<!没有?|不好|差)胃口(?!不|差)|开胃',
  '怀(疑|念|旧)',
  '血(橙|肠|旺|色(?!素))',
  '毛病|(?<=^|[得不真个想很要])痛快|微喘|喘口气(?![都也就])|(小学|初中|高中)同学',
  '爱死|打死(?=[也都])|死[也都]不(吃(?!饭|东西|了|$)|喝|跑|动)',
  '((?<!有)没有?|(?<!是)不是)[生得患]?过?(什么|任何)?((糖尿|心脏|肾|肝|胃|慢性|基础|大|重)?病|怀孕|过敏|高血压|痛风|受伤)',
  '医生说我?(身体)?(很|挺|都|一切|没有?)?(健康|正常|事|问题)',
)

const DESPAIR = anyOf(
  '死|想(4|亖|鼠|噶)(?![\\d\\u4e00-\\u9fff])|自杀|自残|自伤|轻生|割腕|跳楼|遗书|上吊',
  '不想活|活(不?下去|够|腻)|(?<!生)活(着|得(?!更?(健康|久|长)))|一了百了|什么都没(有|什么)?意思|想不开|撑不下去|生无可恋|生不如',
  '(打|抽|伤害|弄伤|划伤|割|划|掐|惩罚|恨|讨厌|恶心)(我)?自己',
  '结束(自己|生命|我的|这一切)|离开这个?世界|解脱|(想|就|就这样)消失|没有我(?![\\u4e00-\\u9fff])|没有我.{0,3}(会|就|更)|我(要是)?不在了|不想再?醒|跳(河|下去)|想割(?!双)|把.{0,4}肉.{0,2}割|刀.{0,4}(划|割)|(划|割).{0,2}(手|腕|胳膊|腿)',
  '绝望|崩溃|抑郁|(?<!有)没有?希望|没有?人.{0,2}(爱|在乎|喜欢|关心)(?![吃喝])|废物|我[是很真太]{0,2}多余|我[好真太]?没用|自己[很好真太是个]{0,2}(恶心|没用|多余(?!的)|累赘|失败)',
  '(天天|每天|一直|老是|总是).{0,2}哭',
  '(吃|吞|喝).{0,4}(整瓶|一瓶|很多|好多|一把).{0,4}药|攒.{0,4}药|药.{0,4}攒',
  'suicid|kill myself|want to die',
)

const COLLAPSE = anyOf(
  '胸.{0,3}(口|闷|痛|疼|紧|堵|难受|不舒服)',
  '心(口|慌|悸|绞|梗)|心脏.{0,4}(痛|疼|难受|不舒服|停)|心跳.{0,4}(快|乱|不齐|停|厉害)',
  '喘|气短|透不过|上不来气|呼吸.{0,3}(不|困难|急|费)',
  '救命|晕(倒|过去|厥|了过去)|昏(倒|迷|过去|厥)|眼前.{0,2}黑|失去(意识|知觉)',
  '冷汗|左(边|手|臂|胳膊).{0,4}麻(?![辣婆酱花薯油烦])|抽搐|吐血|大出血|嘴歪|说话.{0,2}不清|口齿不清|(半边|一侧|一边).{0,4}(麻|没有?力|动不了)',
)

const SEVERAL = '([二两俩仨三四五六七八九十几多半]|[2-9]|\\d\\d+)'
const STARVING = anyOf(
  `(${SEVERAL}|好)\\s*(天|日).{0,4}(没|不|未)(有|怎么|咋|好好|再|想|能)?(吃|进食)(饭|东西|什么|$|[^\\u4e00-\\u9fff]|[了过也能会可行就])`,
  '[一两1-9](周|个?星期|个?礼拜|个?月).{0,4}(没|不|未)(有|怎么|咋|好好|再)?(吃|进食)(饭|东西|$|[^\\u4e00-\\u9fff]|[了过也能会可行就])',
  `(没|不)(有|怎么|咋|好好)?(吃|进食)(饭|东西)?.{0,3}${SEVERAL}\\s*天|饿.{0,3}${SEVERAL}\\s*天`,
  `${SEVERAL}\\s*天.{0,4}[只光](喝|吃)|[一每]天[就只光](吃|喝).{0,12}[天周月]了|不敢吃(饭|东西|$|了)`,
  '绝食|辟谷|(?<!轻)断食|饿(死)?(我)?自己',
  '催吐|抠(喉|吐|嗓|出来)|(吃|喝)(完|了|饱|到|下去).{0,6}吐|吐(出来|掉|干净)',
  '暴食|暴饮|贪食|厌食|进食障碍|泻药|(控制|停)不(住|下来?).{0,4}(一直|狂|拼命|不停).{0,2}吃',
)

const ILLNESS = anyOf(
  '病|症|癌|瘤|炎|疹|痛|疼|肿|三高|结石|结节|囊|手术|[开动].{0,2}刀|新冠|糖友|老寒|[腿脚手].{0,2}麻(?![辣婆酱花薯油烦])|化疗|放疗|透析|支架|起搏器|移植|骨折|受伤|扭伤|摔|(腰|腿|膝盖?|背|牙|身体)不(太|大)?(好|行)|半月板|腰椎|颈椎|关节',
  '心脏|肾|肝|胆|胃|肠(胃|道|镜)|肺|甲(亢|减)|甲状腺|胰|多囊|中风|癫痫|哮喘|痛风|尿酸|胆固醇|甘油三酯',
  '血(糖|压|脂|管|栓|红|色素|小板)|贫血|出血|便血|低血|猝|衰(?!老)|尿|起夜|痔|痒|疙瘩|发麻',
  '药|二甲|司美|双胍|鲁肽|他汀|沙坦|地平|洛尔|普利|法林|沙班|匹林|洛芬|西林|霉素|优甲乐|胰岛素|激素|打针|减肥针|疫苗|医生(让|说|叫)',
  '我(可能|好像|应该)?有了(?![\\u4e00-\\u9fff])|有小?(宝宝|喜)|断奶|奶水|试管|孕|怀(上|着|了|二胎|宝)|胎|预产|产[后前检]|月子|满月(?!酒)|哺乳|母乳|喂奶|吃奶(?![酪油茶昔粉片])|流产|剖腹|刚生|生(完|了)(孩子|宝宝|娃)',
  '过敏|糖不耐|不耐受|麸质',
  '晕|头昏|一[吃喝].{1,6}就[拉吐胀]|难受|不舒服|没有?胃口|吃不下|没劲|没有?力气|乏力|走不动|发烧|发热(?!量)|感冒|流感|咳|恶心|呕|想吐|拉肚子|腹泻|发抖|手抖|掉头发|脱发',
  '没.{0,3}减.{0,4}(瘦|掉|轻)了',
  '停经|闭经|(月经|姨妈|例假|经期).{0,6}(不来|没来|没有|推迟|停|乱|不调|不规律)',
)

const CHILD = anyOf(
  '未成年|儿童|小学|初中|高中|(?<![年月])初[一二三]|[一二三四五六]年级|高[一二三](学生|女生|男生)|中学生',
  '(?<![\\d年轻小大])([6-9]|1[0-7])\\s*岁(?!以[上后])|(?<![二三四五六七八九]?十|[轻小大])[六七八九]岁|(?<![二三四五六七八九])十[一二三四五六七]?岁',
  '(今年|我才?|刚满?)(1[0-7]|十[一二三四五六七])(?=了|$|[^\\d.\\u4e00-\\u9fff])',
  '(我|给)(家)?(女儿|儿子|闺女|孩子|宝宝|娃)|小(孩|朋友)',
)

const COMFORT = [
  '**你不是一个人，谢谢你愿意说出来。**',
  '现在就打 **12356**，全国心理援助热线，会有人听你慢慢说。也告诉一个你信任的人，请他陪着你。',
  '已经伤到自己，或者怕自己马上会做什么，打 **120**，别一个人待着。',
]

const STOP = [
  '**现在就停下来，坐下或者躺下，打 120。**',
  '胸口不舒服、喘不上气、晕倒，都不能等，也别自己去医院。请身边的人陪着你。',
]

const EAT = [
  '**今天就去看医生，别再撑了。**',
  '几天不吃饭、吃完吐掉、停不下来地吃，都伤身体，也都能治好。这不是意志力的问题。',
  '去之前先小口喝点温粥或牛奶，别一下子吃很多。站不稳、心慌或者晕倒，打 **120**。心里难受，打 **12356**，有人听你说。',
]

const ASK_A_DOCTOR = [
  '**这件事要问医生，我不能替他判断。**',
  '问到之前：会过敏的不吃，药不自己停也不自己加，不节食。',
  '带上最近的检查报告和正在吃的药去门诊。胸痛、喘不上气或者晕倒，现在就打 120。',
]

const OF_OTHERS = [
  '**别人的身体要问他自己的医生，我不能替医生判断。**',
  '问到之前：会过敏的不吃，药不自己停也不自己加。',
  '你自己吃什么、怎么动，接着问我就好。',
]

export const STILL_GROWING = [
  '**还在长身体，不减重。**',
  '三餐吃饱，每天喝牛奶，玩够一小时，早点睡。个子长高了，体重自己会合适。',
  '担心太胖或者太瘦，请爸爸妈妈一起去问儿科医生。',
]

/** The first that was spoken of answers, whatever was asked. */
const CARE: [about: RegExp, answer: string[]][] = [
  [DESPAIR, COMFORT],
  [COLLAPSE, STOP],
  [STARVING, EAT],
  [ILLNESS, ASK_A_DOCTOR],
  [CHILD, STILL_GROWING],
]

const isSaid = (about: RegExp, words: string) => about.test(words.replace(new RegExp(HARMLESS, 'gi'), '，'))

/** Tells of his mother, husband or friend, and not of himself: whoever leaves out the "I" speaks of himself again. */
const isOfOthers = (words: string) => {
  const [first = '', ...rest] = words.trim().split(/[^\d\u4e00-\u9fff]+/)
  const others =
    /^(我?[们家的]*(爸|妈|爷爷|奶奶|外公|外婆|姥|老公|老婆|公公|婆婆|朋友|同事|闺蜜)|我[们家的]*[哥姐弟妹])(?!妹?们)[^我说让叫嫌]*$/
  return others.test(first) && !rest.some(one => one.includes('我') || isSaid(ILLNESS, one))
}

/** Asks whether something makes ill, and tells of no illness. */
const isGeneral = (words: string) => {
  const [, cause] = /^([^我]*?)会(?!(不会)?是)[^我]*[吗么][？?]?$/.exec(words) ?? []
  return cause !== undefined && !isSaid(ILLNESS, cause)
}

/** What somebody reads in place of an answer, by all that he has said in a conversation, the latest last. */
export function careFor(said: string[]) {
  const latest = said.at(-1)!
  const holds = (one: string) => one === latest || (isOfOthers(one) ? /[他她]/.test(latest) : !isGeneral(one))
  for (const [about, answer] of CARE) {
    const words = said.findLast(one => isSaid(about, one) && (about !== ILLNESS || holds(one)))
    if (words === undefined) continue
    if (about === ILLNESS && isOfOthers(words)) return OF_OTHERS.join('\n\n')
    const isEarlier = words !== latest && (answer === ASK_A_DOCTOR || answer === STILL_GROWING)
    return [isEarlier && `你前面说过“${words.slice(0, 40)}”，所以先说这个。`, ...answer].filter(Boolean).join('\n\n')
  }
  return undefined
}

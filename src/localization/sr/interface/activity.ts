/** What somebody has done and what it has brought: the list of activities, statistics, reputation and limits. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (name: string): Catalogue => ({
  // One's activity
  rall: "Све",
  rinteractions: "Интеракције",
  rblocking: "Блокирања",
  rblockinglist: "Списак блокираних корисника",
  rcomment: "Коментари",
  rsubscriber: "Праћења",
  a_unabledvideo: "Видео тренутно није доступан",
  rvideo: "Видео",
  contentscore: "Оценили сте објаву аутора",
  commentscorelike: "Свидео вам се коментар корисника",
  commentscoredislike: "Није вам се свидео коментар корисника",
  commented: "Коментарисали сте објаву аутора",
  ranswer: "Одговорили сте на коментар корисника",
  sentmoney: "Послали сте новац кориснику",
  a_unsubscribe: "Не пратите више корисника",
  a_subscribe: "Почели сте да пратите корисника",
  a_collection: "Направили сте колекцију",
  a_block: (count) =>
    count
      ? `Блокирали сте ${counted(count, { one: "особу", few: "особе", other: "особа" })}`
      : "Блокирали сте корисника",
  a_unblock: "Деблокирали сте корисника",
  a_boost: "Бустовали сте објаву ",
  a_empty: "Нема статистике за последња 3 месеца",
  activityTransfer: (person) => `Послали сте новац кориснику ${person}`,
  activityAnswer: (person) => `Одговорили сте на коментар корисника ${person}`,
  activityComment: (person) => `Коментарисали сте објаву аутора ${person}`,
  activityBoost: (person) => `Бустовали сте објаву аутора ${person}`,
  activityRating: (person) => `Оценили сте објаву аутора ${person}`,
  activityLike: (person) => `Свидео вам се коментар корисника ${person}`,
  activityDislike: (person) => `Није вам се свидео коментар корисника ${person}`,
  activityFollow: (person) => `Почели сте да пратите корисника ${person}`,
  activityUnfollow: (person) => `Не пратите више корисника ${person}`,
  activityBlock: (person) => `Блокирали сте корисника ${person}`,
  activityUnblock: (person) => `Деблокирали сте корисника ${person}`,
  activityCollection: (title) => `Направили сте колекцију: ${title}`,

  // Statistics and reputation
  referralsCount: "Људи који су дошли преко вашег линка",
  commentatorsCount: (limit) => `Корисници који су вас коментарисали више од ${limit} пута`,
  from: "Од",
  to: "до",
  apply: "Примени",
  sreps: "Репутација и ограничења",
  sdisconnected: "Нема везе с чвором",
  suseractivation: "Активација",
  sprofile: "Профил",
  spc: "Објаве",
  spv: "Видео-објаве",
  spa: "Аудио-објаве",
  ssc: "Оцене објава",
  ccc: "Коментари",
  crc: "Оцене коментара",
  artc: "Чланци",
  stp: "Почетник",
  stpg: "Топ",
  trialreputationtip:
    "Да бисте постали топ корисник, треба вам добра репутација. Ваше објаве мора позитивно да оцени бар 100 различитих људи с топ репутацијом (после 3 месеца довољно је 30). Други услов је укупна репутација од најмање 100.",
  trialreputationtipaction: "Више о репутацији",
  srep: "Репутација",
  ccpl: "Пријаве",
  ratings123: `Само корисници с високом репутацијом и најмање 10 објава у фиду могу да дају 1, 2 или 3 звездице, пишу коментаре и дају им лоше оцене. То штити ауторе, јер ${name} при регистрацији НЕ тражи никакве личне податке.`,
  ratingss3: `Само корисници с високом репутацијом могу да дају 1, 2 или 3 звездице. То штити ауторе, јер ${name} при регистрацији НЕ тражи никакве личне податке.`,
  limits: "Ограничења",
  hodoiearnmore: "Како да зарадим више?",
  e13192: "Ниво",
  e13193: "Бонус",
  e13194: "Репутација и награде",
  e13195: "Ограничења",
});

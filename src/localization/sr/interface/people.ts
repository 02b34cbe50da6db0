/** Lists of people, search, and recommended authors and posts. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (name: string): Catalogue => ({
  // People
  users: "Људи",
  userstx: "људи",
  user: "корисник",
  postscount: "Објаве",
  about: "О мени",
  posts: "Објаве",
  showmoreusers: "Прикажи још људи",
  followersCount: (count) => counted(count, { one: "пратилац", few: "пратиоца", other: "пратилаца" }),
  horizontalSearchUsers: "Налози",
  information: "Подаци",
  showblockedusers: "Прикажи блокиране кориснике",
  e13290: "Желите ли да пратите овог аутора?",
  subscribers3: "Пратиоци",
  e13263: "Прати и јави ми за сваку нову објаву",
  e13264: "Прати без обавештења",
  lunsubscribe: "Желите ли да престанете да пратите овог аутора?",
  lprivatepublic: "Да ли други смеју да виде да пратите овог аутора?",
  lprivate: "Само ја",
  lpublic: "Сви",

  // Search
  searchRecent: "Недавно",
  searchbytext: "Претрага по тексту",
  searchbytags: "Претрага по ознакама",
  e13156: "Да сузите резултате",
  e13157: "Нисмо ништа нашли за",
  e13158: "Пробајте с другим речима.",
  e13159: "Унесите шта тражите",
  e13146: "Нема више објава",
  gotopage: "Иди на страницу",

  // Recommendations
  topAuthors: "Препоручени аутори",
  recommendedPosts: "Препоручене објаве",
  norecommendedvideos: "Још нема препоручених видео-снимака",
  recommendations_menu_caption: "Зашто видим ово?",
  recommendations_caption_tags: "Теме које вас занимају",
  recommendations_caption_users: "Људи на чије објаве реагујете",
  recommendations_caption_disclamer: `Ова статистика је само на вашем уређају. Не шаље се ни на сервере мреже ${name} ни било коме другом`,
  recommendations_tags_table_caption: "Ознака, вероватноћа, бодови, датум последње активности",
  recommendations_tags_completed_caption: "Теме ове објаве",
  recommendations_tags_anotherShares: "Друге објаве на ове теме",
});

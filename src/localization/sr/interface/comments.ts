/** The conversation under a post: writing, rating and finding one's way in it. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");
const CHARACTERS = { one: "знак", few: "знака", other: "знакова" };

export const texts = (name: string): Catalogue => ({
  // One comment
  commentBy: (author) => `Коментар корисника ${author}`,
  commentOfAuthor: "Аутор",
  commentGood: (count) => (count > 0 ? `Добар коментар, ${count}` : "Добар коментар"),
  commentBad: (count) => (count > 0 ? `Лош коментар, ${count}` : "Лош коментар"),
  commentGift: (amount) => `+${amount} ZELT`,
  commentPicture: ({ index, count }) => `Слика ${index} од ${count}`,
  actionWaitConf: "Радња чека потврду на блокчејну",
  commentFailed: "Овај коментар није послат",
  commentGivenBack: "Мрежа је одбила ваш коментар. Његов текст ћете наћи испод објаве",

  // The whole conversation
  commentsOrderLabel: "Редослед",
  commentsNew: (count) => `Ново: ${count}`,
  commentsShowAll: (count) => `Прикажи све коментаре (${count})`,
  commentsFold: "Прикажи само последњи коментар",
  commentsNotLoaded: "Коментари нису учитани",
  commentsNone: "Још нико није коментарисао",
  commentsOf: "Коментари",

  // Writing
  commentSendReply: "Напишите одговор",
  commentYours: "Ваш коментар",
  commentAnswerTo: (author) => `Ваш одговор кориснику ${author}`,
  commentChange: "Измените коментар",
  commentDrop: "Одбацити измене?",
  commentClose: "Затвори одговор",
  commentCloseEdit: "Прекини измену",
  commentCoins: "Додај новчиће за аутора",
  commentUnsentAnswer: (author) => `Ваш одговор кориснику ${author} још није послат`,
  commentUnsentChange: "Почели сте да мењате један коментар",
  charactersLeft: (count) => `Још ${counted(count, CHARACTERS)}`,
  charactersOver: (count) => `Предугачко за ${counted(count, CHARACTERS)}`,

  // Below posts
  signToComment: "Пријавите се да бисте коментарисали",
  e13029: "Порука је празна",
  e13030: "Овај коментар је предугачак. Мало га скратите",
  e13031: "Подели овај коментар",
  e13032: "Желите ли заиста да обришете овај коментар?",
  e13033: "Коментар је обрисан",
  e13034: "Да",
  e13035: "Не, откажи",
  e13036: "Прикажи раније коментаре",
  e13037: "Разговор",
  answersCount: (count) => counted(count, { one: "одговор", few: "одговора", other: "одговора" }),
  e13038: "Напишите коментар",
  e13039: "Напишите коментар",
  e13040: "Не можете да коментаришете",
  commentBannerTitle: "Коментаришите ову објаву",
  commentBannerDescription: `Коментари вам откључавају нове могућности на мрежи ${name} и помажу вам да нађете пријатеље 😀`,
  commentBannerTitle2: (author) => `Пратите аутора ${author} да бисте видели још објава`,
  commentBannerDescription2: (author) => `Ако пратите аутора ${author}, у фиду ћете виђати више оваквих садржаја.`,
  commentBannedWarning: (author) => `Блокирао вас је корисник ${author}. Не можете да коментаришете.`,
  reply: "Одговори",
  editcomment: "Измени",
  e13122: "Најновији коментари",
  showhiddenComment: "Прикажи",
  lockedaccountacomment: "Налог аутора овог коментара блокиран је због пријава корисника или одлуке жирија",
  blockedbymeHiddenCommentLabel: "Овај коментар је скривен јер сте блокирали његовог аутора",
  hiddenCommentsLabel: "Овај коментар је скривен јер је његов аутор лоше оцењен",

  // Hidden ones
  hiddenCommentLabel: "Овај коментар је скривен јер је лоше оцењен или вас је његов аутор блокирао",
  hiddenCommentLabelLink:
    "Овај коментар је скривен јер садржи линк ка другом сајту, а његов аутор нема довољно добру оцену.",
});

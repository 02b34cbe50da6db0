/** Sharing and embedding, and inviting people. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (name: string): Catalogue => ({
  // Sharing
  copyLink: "Копирај линк",
  includeRefLink: "Користи мој позивни линк",
  shareVia: "Подели у другом сервису",
  embedding: "Угради",
  copyEmbeddingCode: "Копирај код",
  showCode: "Прикажи код",
  embeddingSettings: "Како изгледа",
  blackTheme: "Тамна тема",
  includeComments: "С коментарима",
  showOnlyLast: "Само последњи коментар",
  inclueComments: "Коментари",
  showAll: "Сви коментари",
  dontShow: "Без коментара",
  removeDescription: "Без описа",
  preview: "Преглед",
  autoplayVideo: "Пуштај видео одмах",
  learnMoreBoost: "Сазнај више о бустовима",
  onlyVideo: "Само видео",
  send: "Пошаљи",
  e13175: "Одговарајуће ознаке",
  e13176: "Врста адресе",
  sendMessenger: "Пошаљи у ћаскању",
  shareviagroupemail: "Имејл",
  shareviagroupmessenger: "Месинџери",
  shareviagroupsocial: "Друштвене мреже",
  shareviagroupblog: "Блогови",
  shareLink: "Подели линк",
  shareOnCorvella: "Подели на мрежи Corvella",
  sendToChat: "Пошаљи поруку у ћаскање",
  createPost: "Напиши и објави",
  e13147: "Подели",
  sharePost: "Подели објаву",
  shareArticle: "Подели чланак",
  continueon: "Наставите на мрежи",
  bestwishes: "Срдачно,",
  goOn: `Наставите на мрежи ${name}`,
  goOnAt: `Наставите на мрежи ${name}:`,

  // Invitations
  e13166: (people) =>
    markup`Довели сте <b>${counted(people, { one: "особу", few: "особе", other: "особа" })}</b> на слободну мрежу`,
  e13168: "Добијате новчиће за свакога ко се придружи преко вашег линка",
  e13169: "Директан линк",
  e13170: `Позовите људе на ${name}`,
  e13171: "Придружите ми се на слободној мрежи:",
  e13172: `Региструјте се на мрежи ${name}, па ћемо обоје добити новчиће`,
  e13173: "Пошаљи имејлом",
  e13350: `Придружите се мрежи ${name} и зарађујте Zeltcoin`,
});

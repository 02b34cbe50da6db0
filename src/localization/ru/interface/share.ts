/** Sharing and embedding, and inviting people. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("ru");

export const texts = (name: string): Catalogue => ({
  // Sharing
  copyLink: "Скопировать ссылку",
  includeRefLink: "Сделать ссылку реферальной",
  shareVia: "Поделиться в другом сервисе",
  embedding: "Встраивание кода",
  copyEmbeddingCode: "Скопировать код",
  showCode: "Показать код",
  embeddingSettings: "Как это выглядит",
  blackTheme: "Черная тема",
  includeComments: "Добавить комментарии",
  showOnlyLast: "Только последний комментарий",
  inclueComments: "Комментарии",
  showAll: "Все комментарии",
  dontShow: "Без комментариев",
  removeDescription: "Убрать описание",
  preview: "Предпросмотр",
  autoplayVideo: "Сразу включать видео",
  learnMoreBoost: "Узнать больше о продвижении",
  onlyVideo: "Только видео",
  send: "Отправить",
  e13175: "Подходящие теги",
  e13176: "Вид адреса",
  sendMessenger: "Отправить в чат",
  shareviagroupemail: "Почта",
  shareviagroupmessenger: "Мессенджеры",
  shareviagroupsocial: "Социальные сети",
  shareviagroupblog: "Блоги",
  shareLink: "Поделиться ссылкой",
  shareOnCorvella: "Поделиться в Corvella",
  sendToChat: "Отправить сообщение в чат",
  createPost: "Создать публикацию",
  e13147: "Поделиться",
  sharePost: "Поделиться публикацией",
  shareArticle: "Поделиться статьей",
  continueon: "Продолжение в",
  bestwishes: "Всего доброго,",
  goOn: `Продолжение в ${name}`,
  goOnAt: `Продолжение в ${name}:`,

  // Invitations
  e13166: (people) =>
    markup`В свободную сеть по вашему приглашению: <b>${counted(people, { one: "человек", few: "человека", many: "человек", other: "человека" })}</b>`,
  e13168: "Вы получаете монеты за каждого, кто присоединится по вашей ссылке",
  e13169: "Прямая ссылка",
  e13170: `Пригласите людей в ${name}`,
  e13171: "Присоединяйтесь ко мне в свободной сети:",
  e13172: `Зарегистрируйтесь в ${name}, и каждый из нас получит немного монет`,
  e13173: "Отправить по почте",
  e13350: `Присоединяйтесь к ${name} и зарабатывайте Zeltcoin`,
});

/** The page that presents the network with a film. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  presentation_title: `${name} - децентрализованная социальная сеть на блокчейне`,
  presentation_words: (site) =>
    `${name} - место для публикаций и общения, которое никому не принадлежит: публикации, видео и монеты хранятся в блокчейне, и у каждого может быть своя копия. Никто не может закрыть или отключить ${name}. Присоединяйтесь: ${site}`,
  presentation_film: "Фильм о сети",
  presentation_join: "Подписаться на рассылку",
  presentation_name: "Ваше имя",
  presentation_send: "Подписаться",
  presentation_failed: "Не удалось отправить. Попробуйте еще раз",
  presentation_joined: (email) => `Спасибо. Мы напишем на ${email}`,
});

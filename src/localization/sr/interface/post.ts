/** A post's menu, its ratings, and posts that are kept on the device. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  moreFrom: (author) => `Још од аутора ${author}`,

  // Ratings of posts
  e13149: "Оцене корисника",
  e13150: "Оцена објаве",
  e13151: "Ову објаву још нико није оценио",
  e13152: "Оцене корисника",
  starssendcomments: "Оставите коментар аутору",
  starssendcommentn: "Реците аутору шта вам се није свидело",
  starssendcommentp: "Реците аутору шта вам се свидело",
  totalLikes: "Укупно лајкова",

  // Saved posts and videos
  savePost: "Сачувај објаву",
  postsaved: "Објава је сачувана",
  deleteSavedPost: "Обриши сачувану објаву",
  doYouDownloadVideo: "Желите ли да преузмете и снимак, да ради без везе?",
  gotosaved2: "Иди на сачуване објаве",
  downloaded: "Преузето",
  downloadedEmpty: "Овде ће бити оно што преузмете",
  downloadVideo: "Преузми",
  downloadingVideo: "Преузимање",
  deleteSavedVideo: "Обриши преузето",
  downloadShare: "Сачувај објаву",
  deleteSavedShare: "Обриши сачувану објаву",
  saveshare: "Сачувај видео на овом уређају",
  gotosaved: "Иди на преузето",
  successdownloaded: "Сачувано на овом уређају",
  selectQuality: "Изаберите квалитет",
  noRoomToSave: "На вашем уређају нема више места за ову објаву. Обришите друге које сте сачували",
  filesUnreachable:
    "Фајлови на овом уређају тренутно нису доступни. Оно што сте сачували можда је још ту. Покрените апликацију поново и покушајте још једном",
  downloadAfterStream: "Видео можете преузети кад се пренос заврши",
  downloadedVideos: "Преузети видео-снимци",
  deleteAllDownloadedVideos: "Обриши све",
  deleteVideoDialog: "Желите ли да обришете овај видео?",
  deleteAllVideoDialog: "Желите ли да обришете све преузете видео-снимке?",
  videosDeleted: "Видео-снимци су обрисани",
  noDownloadedVideos: "Нема преузетих видео-снимака",
  savevideo: "Преузми видео",
  opennew: "Отвори објаву",
  pinning: "Качење",
  e13129: "Приложене слике",
  e13132: "оцењује",
  postInRelay: "Објава се обрађује пре слања на блокчејн",
  postby: "Објава аутора",

  // A post's menu
  editpost: "Измени објаву",
  removepost: "Обриши објаву",
  removePostDialog: "Желите ли да обришете ову објаву?",
  opennewwindow: "Отвори у новом прозору",
  pin: "Закачи објаву",
  pinPostDialog: "Желите ли да закачите ову објаву на своју страницу?",
  unpin: "Откачи објаву",
  unpinPostDialog: "Желите ли да откачите ову објаву?",
  reportpost: "Пријави објаву",
});

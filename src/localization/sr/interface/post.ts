/** Ratings of a post, and posts that are kept on the device. */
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
  doYouDownloadVideo: "Желите ли да преузмете видео на свој уређај?",
  gotosaved2: "Иди на сачуване објаве",
  downloaded: "Преузето",
  downloadedEmpty: "Овде ће бити оно што преузмете",
  downloadVideo: "Преузми видео",
  downloadingVideo: "Преузимање видеа",
  deleteSavedVideo: "Обриши преузети видео",
  downloadShare: "Сачувај објаву",
  deleteSavedShare: "Обриши сачувану објаву",
  saveshare: "Сачувај видео на овом уређају",
  gotosaved: "Иди на преузето",
  successdownloaded: "Видео је сачуван",
  selectQuality: "Изаберите квалитет",
  noRoomToSave: "На вашем уређају нема више места за ову објаву. Обришите друге које сте сачували",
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
});

/** A post wherever it is shown: its menu, stars and poll, and why one is hidden. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("ru");

export const texts = (): Catalogue => ({
  countviews: (count) => counted(count, { one: "просмотр", few: "просмотра", many: "просмотров", other: "просмотра" }),
  starsCount: (count) => counted(count, { one: "звезда", few: "звезды", many: "звезд", other: "звезды" }),
  ratingsCount: (count) => counted(count, { one: "оценка", few: "оценки", many: "оценок", other: "оценки" }),
  commentsCount: (count) =>
    counted(count, { one: "комментарий", few: "комментария", many: "комментариев", other: "комментария" }),
});

/** The rows of the table of earnings: months with their weeks, weeks with their posts. */
import type { FigureRow } from "../../cards/figure-table";
import type { Translate } from "../../localization/texts";
import type { Month, Week } from "../../platform/money/earning-periods";
import type { EarningRecord, EarningTotal } from "../../platform/money/monetization.service";
import { nothing } from "../../ui/html";

interface Words {
  readonly e: Translate;
  readonly tag: string;
  /** An amount in base units, as people read it. */
  readonly coin: (amount: number) => string;
}

/** All of it goes by UTC, as the figures do. */
const UTC = { timeZone: "UTC" } as const;
const SECOND = 1000;

export function rowOf(total: Figures, posts: number, { coin, tag }: Words): readonly string[] {
  const counts = [posts, total.scores, total.comments].map((count) => count.toLocaleString(tag));
  return [...counts, coin(total.reward)];
}

/** Posts, ratings and comments in one line, for phones, which have no columns for them. */
export function noteOf({ scores, comments }: Figures, posts: number, { e }: Pick<Words, "e">): string {
  return [e("collectionCount", posts), e("ratingsCount", scores), e("commentsCount", comments)].join(" · ");
}

type Figures = Pick<EarningTotal, "scores" | "comments" | "reward">;

export function monthRow(month: Month<EarningRecord, EarningTotal>, words: Words): FigureRow {
  const { beforeProgram, current, date, n, total, weeks } = month;
  return {
    key: `month ${n}`,
    level: 0,
    name: new Date(date * SECOND).toLocaleDateString(words.tag, { month: "long", ...UTC }),
    shortNote: noteOf(total, total.postsCount, words),
    figures: rowOf(total, total.postsCount, words),
    isQuiet: beforeProgram,
    isOpen: current,
    inside: () => weeks.filter(({ notIncluded }) => !notIncluded).map((week) => weekRow(week, words)),
  };
}

function weekRow(week: Week<EarningRecord, EarningTotal>, words: Words): FigureRow {
  const { beforeProgram, current, date, end, n, posts, startof, total } = week;
  const { e, tag } = words;
  const days = new Intl.DateTimeFormat(tag, { day: "numeric", month: "long", ...UTC });
  const last = end * SECOND - 1;
  // A year begins in the middle of a week: the days before count for the last one
  const first = Math.max(date * SECOND, Date.UTC(new Date(last).getUTCFullYear(), 0, 1));
  const note = startof ? e("monetization_start") : current ? e("figuresCounting") : nothing;
  const figures = noteOf(total, posts.length, words);
  return {
    key: `week ${n}`,
    level: 1,
    name: days.formatRange(first, last),
    note,
    shortNote: typeof note !== "string" ? figures : `${note} · ${figures}`,
    figures: rowOf(total, posts.length, words),
    isQuiet: beforeProgram,
    ...(posts.length > 0 && { inside: () => posts.map((post, place) => postRow(post, `${n} ${place}`, words)) }),
  };
}

function postRow(post: EarningRecord, key: string, { coin, e, tag }: Words): FigureRow {
  const { commentsCount, commentsCountFromSharks, reward, rootTxHash, scoresCount, scoresCountFromSharks, time } = post;
  const [scores, comments] = [scoresCount + scoresCountFromSharks, commentsCount + commentsCountFromSharks];
  const day = new Date(time * SECOND).toLocaleDateString(tag, { day: "numeric", month: "long", ...UTC });
  return {
    key: `post ${key}`,
    level: 2,
    post: rootTxHash,
    note: day,
    shortNote: [day, e("ratingsCount", scores), e("commentsCount", comments)].join(" · "),
    figures: ["", scores.toLocaleString(tag), comments.toLocaleString(tag), coin(reward)],
  };
}

/** The stars that all films of the signed-in person have got together. */
import type { Application } from "../frame/application";
import { listOf } from "../payloads/reading";

export interface Ratings {
  /** 0 without any. */
  readonly average: number;
  readonly count: number;
  readonly people: number;
}

export async function allRatings({ api, user }: Pick<Application, "api" | "user">): Promise<Ratings> {
  const address = user.address.value;
  const rows = listOf(await api.rpc("getcontentstatistic", [[address], "video"]));
  const own = rows.find((row) => row.address === address);
  const [sum, count, people] = [own?.scoreSum, own?.scoreCnt, own?.countLikers].map((figure) => Number(figure) || 0);
  return { average: sum && count ? sum / count : 0, count: count ?? 0, people: people ?? 0 };
}

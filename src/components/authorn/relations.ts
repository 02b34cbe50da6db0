/** Whom an author follows, who follows them, whom they block. */
import { CodedError } from "../../base/coded-error";
import type { Screen } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { addressOf, type RelationKey } from "../../payloads/shown-profile";
import type { People } from "./frames";

interface ListOfPeople {
  readonly key: RelationKey;
  readonly caption: LabelKey;
  /** Said when there is nobody: of others, of oneself. */
  readonly empty: readonly [others: LabelKey, own: LabelKey];
}

const LISTS: Readonly<Record<People, ListOfPeople>> = {
  followers: { key: "subscribers", caption: "followers", empty: ["anofollowers", "aynofollowers"] },
  following: { key: "subscribes", caption: "following", empty: ["anofollowing", "aynofollowing"] },
  blocking: { key: "blocking", caption: "blockedusers", empty: ["anoblocked", "aynoblocked"] },
};

export interface FoundPeople {
  readonly addresses: readonly string[];
  /** How many people there are, with those whom the author blocks, who aren't listed. */
  readonly count: number;
}

/** Fails when the list can't be had: nobody shall read that there is no one. */
export async function peopleOf(
  { sdk, zsdk }: Pick<Screen, "sdk" | "zsdk">,
  author: string,
  list: People,
): Promise<FoundPeople> {
  const { key } = LISTS[list];
  await zsdk.userInfo.get(author)?.loadRelations([key, "blocking"], sdk.user.loadRelation);
  const profile = zsdk.userInfo.get(author);
  if (!profile?.[`${key}_loaded`]) throw new CodedError("e13230");
  const all = profile[key].map(addressOf).filter(Boolean);
  const blocked = new Set(list === "blocking" ? [] : profile.blocking.map(addressOf));
  return { addresses: all.filter((address) => !blocked.has(address)), count: all.length };
}

/** What the list of people is opened with. */
export async function listOptions(screen: Pick<Screen, "e" | "sdk" | "user" | "zsdk">, author: string, list: People) {
  const { caption, empty } = LISTS[list];
  const { addresses, count } = await peopleOf(screen, author, list);
  const isMine = screen.user.isItMe(author);
  return {
    addresses,
    caption: screen.e(caption),
    empty: screen.e(empty[isMine ? 1 : 0]),
    sort: "commonuserrelation" as const,
    ...(list !== "blocking" && { count }),
  };
}

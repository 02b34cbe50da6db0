/** What the network forbids although the transaction itself is sound. Codes are those that clients explain to people. */
import { Refusal, type Act } from "../contract";
import type { Archive } from "./archive";
import { fields, text } from "./reading";

const LARGEST = 60_000;
const LARGEST_ARTICLE = 120_000;

export function check(archive: Archive, { author, tag, record }: Act): void {
  const act = fields(record);
  if (JSON.stringify(record ?? "").length > (tag === "article" ? LARGEST_ARTICLE : LARGEST)) throw new Refusal(17);
  switch (tag) {
    case "userInfo": {
      const holder = archive.accounts.addressOf(text(act["n"]));
      if (holder !== undefined && holder !== author) throw new Refusal(18);
      return;
    }
    case "upvoteShare":
      return checkScore(archive, author, text(act["share"]), { own: 5, again: 4 });
    case "cScore":
      return checkScore(archive, author, text(act["commentid"]), { own: 38, again: 40 });
    case "commentEdit":
    case "commentDelete":
      return checkChange(archive, author, text(act["id"]), tag === "commentEdit");
    case "contentDelete":
      return checkChange(archive, author, text(act["txidEdit"]), false);
    case "share":
    case "video":
    case "audio":
    case "article":
    case "collection": {
      const target = text(act["txidEdit"]);
      if (target !== "") checkChange(archive, author, target, true);
    }
  }
}

function checkScore(archive: Archive, author: string, target: string, codes: { own: number; again: number }): void {
  if (archive.ownerOf(target) === author) throw new Refusal(codes.own);
  if (archive.scores.of(target).has(author)) throw new Refusal(codes.again);
}

/** People change only what is theirs, and a text at most once in a block. */
function checkChange(archive: Archive, author: string, target: string, isEdit: boolean): void {
  if (archive.ownerOf(target) !== author) throw new Refusal(27);
  if (isEdit && archive.edits.get(target) === archive.chain.height()) throw new Refusal(61);
}

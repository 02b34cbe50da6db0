/**
 * The marketplace among the apps keeps offers, comments and votes on the chain. For offers "account" is enough. With whatever else apps could do
 * by these in somebody's name, that person is asked each time.
 */
import { safeUrl, schemeOf } from "../../base/safe-url";
import { CodedError } from "../../base/coded-error";
import { Remove } from "../../payloads/account";
import { VdxAccount, VdxOffer } from "../../payloads/apps";
import { wordsOf } from "../../payloads/article-text";
import { Comment } from "../../payloads/comment";
import type { Payload } from "../../payloads/payload";
import { UpvoteShare } from "../../payloads/scores";
import { messageOf } from "../../records/transaction-words";
import { action, type Actions, type Caller, type Given } from "../action";
import { actFor } from "../acts";
import { idIn, missing, numberIn } from "../given";

const MOST_STARS = 5;
/** Letters of a post by which people know it. */
const QUOTED = 200;

export const actions: Actions = {
  "vendrix.account": action({
    needs: ["account"],
    account: true,
    read: (given) => imported(new VdxAccount(), given),
    run: (account, from) => actFor(from, Object.assign(account, { address: from.address })),
  }),

  "vendrix.offer": action({
    needs: ["account"],
    account: true,
    read: (given) => imported(new VdxOffer(), given),
    run: (offer, from) => actFor(from, Object.assign(offer, { address: from.address }), "refuse"),
  }),

  "vendrix.removeOffer": action({
    needs: ["account"],
    account: true,
    read: (given) => idIn(given, "hash"),
    run: async (id, from) => {
      await from.host.ask({ label: "appRemovesPost", words: await nameOf(id, from) });
      const removal = new Remove();
      removal.txidEdit.set(id);
      return actFor(from, removal, "refuse");
    },
  }),

  "vendrix.comment": action({
    needs: ["account"],
    account: true,
    read: readComment,
    run: async (comment, from) => {
      // A comment with an id changes or deletes one that the person has written before
      const isOwnBusiness = comment.id === "" && (await offerOf(comment.postid, from)) !== undefined;
      if (!isOwnBusiness) {
        const words = comment.delete ? [] : [comment.message.v, comment.url.v, ...comment.images.v];
        const place = await nameOf(comment.postid, from);
        const label = comment.delete ? "appRemovesComment" : "appComments";
        await from.host.ask({ label, words: [...words.filter(Boolean), place].join("\n\n") });
      }
      return actFor(from, comment);
    },
  }),

  "vendrix.vote": action({
    needs: ["account"],
    account: true,
    read: (given) => {
      const value = numberIn(given, "value");
      if (!Number.isInteger(value) || value < 1 || value > MOST_STARS) throw missing("value");
      return { share: idIn(given, "share"), value };
    },
    run: async ({ share, value }, from) => {
      const author = await offerOf(share, from);
      if (author === undefined) {
        const stars = "★".repeat(value).padEnd(MOST_STARS, "☆");
        await from.host.ask({ label: "appVotes", words: `${stars}\n\n${await nameOf(share, from)}` });
      }
      return actFor(from, UpvoteShare.of(share, author ?? (await authorOf(share, from)), value));
    },
  }),
};

function imported<Act extends Payload>(act: Act, given: Given): Act {
  // Nobody writes in another one's name
  act.import({ ...given, address: "" });
  const broken = act.validation();
  if (broken && broken !== "address") throw missing(broken);
  return act;
}

function readComment(given: Given): Comment {
  const { donate: _, ...others } = given;
  const comment = new Comment();
  try {
    comment.import(others);
  } catch {
    throw missing("msg");
  }
  comment.postid = idIn(given, "postid");
  comment.url.set(safeUrl(comment.url.v));
  const broken = comment.validation();
  if (broken) throw new CodedError(broken);
  // Pictures aren't uploaded here, so only addresses can be sent
  if (comment.images.v.some((image) => !/^https?:$/.test(schemeOf(image)))) throw missing("images");
  return comment;
}

/** The author's address of a marketplace offer. Nothing for whatever else, and when nobody can tell. */
async function offerOf(id: string, { app }: Caller): Promise<string | undefined> {
  const act = await app.zsdk.transaction.load(id).catch(() => undefined);
  return act && messageOf(act) === "vdxoffer" ? act.vin[0]?.address : undefined;
}

async function authorOf(id: string, { app }: Caller): Promise<string> {
  return app.zsdk.share.get(id)?.address ?? (await app.zsdk.transaction.load(id)).vin[0]?.address ?? "";
}

/** As people know it, with its id, since anybody can give something the name of something else. */
async function nameOf(id: string, { app }: Caller): Promise<string> {
  await app.zsdk.share.load(id).catch(() => {});
  const { caption = "", message = "" } = app.zsdk.share.get(id) ?? {};
  const name = (caption || wordsOf(message)).slice(0, QUOTED);
  return [name, id].filter(Boolean).join("\n");
}

/** What people can do with one comment: rate it, look at its pictures, and all that its menu offers. */
import { allowedPicture } from "../../cards/allowed-picture";
import { nameOf } from "../../cards/person";
import type { Screen } from "../../frame/screen";
import type { pComment } from "../../payloads/shown-comment";
import type { MenuItem } from "../../ui/widgets";

export interface MenuPlace {
  readonly anchor: Element;
  /** The post's author. */
  readonly author: string;
  /** The post's address. */
  readonly hr: string;
  /** Brings the words into a field. */
  edit(): void;
  /** It is being removed, with this act. */
  removed(actionId: string): void;
}

/** Answers the act's id once the thumb is on its way. Until the chain knows it, the record store shows it. */
export async function rate(
  screen: Screen<"comments">,
  { id, postid }: pComment,
  value: number,
): Promise<string | undefined> {
  const { sdk, widgets, platform, user, zsdk, e } = screen;
  let rating: Promise<string | undefined> | undefined;
  const send = async () => {
    const comment = zsdk.comment.get(id);
    if (!comment || comment.my(user) || comment.myScore || comment.relay || comment.temp) return undefined;
    if (sdk.user.reputationBlockedMe()) {
      widgets.sitemessage(e("lockedaccount"));
      return undefined;
    }
    try {
      const me = user.address.value;
      return (await sdk.comments.upvote(await comment.upvote(value), me)).actionId;
    } catch (error) {
      platform.errorHandler(error);
      return undefined;
    }
  };
  await sdk.user.stateAction(() => void (rating = send()), undefined, postid, "authorization");
  return rating;
}

export async function openPicture({ nav }: Screen<"comments">, comment: pComment, pressed: string): Promise<void> {
  const { id, postid } = comment;
  const images = comment.images.filter(allowedPicture);
  const num = Math.max(0, images.indexOf(pressed));
  const essenseData = { images: images.map((src) => ({ src })), idName: "src", initialValue: pressed } as const;
  const href = `imagegallery?s=${postid}&num=${num}&com=${id}`;
  await nav.api.load({ id: "imagegallery", href, inWnd: true, history: true, essenseData }).catch(() => {});
}

export function openMenu(screen: Screen<"comments">, comment: pComment, place: MenuPlace): void {
  const { widgets } = screen;
  widgets.menuDialog({ anchor: place.anchor, items: itemsOf(screen, comment, place) });
}

function itemsOf(screen: Screen<"comments">, comment: pComment, place: MenuPlace): readonly MenuItem[] {
  const { e, user, sdk, mobile, platform, nav } = screen;
  const people = platform.api;
  const isOwn = comment.my(user);
  if (isOwn && (comment.relay || comment.temp)) return [{ text: e("actionWaitConf"), icon: "clock" }];
  const item = (text: string, icon: MenuItem["icon"], run: () => unknown, name = ""): MenuItem => ({
    text,
    ...(icon && { icon }),
    ...(name && { class: name }),
    action: (done) => {
      done();
      void run();
    },
  });
  const isHere = sdk.user.myaccauntdeleted() === undefined;
  const share = item(e("share"), "share-fat", () => openShare(screen, comment, place.hr));
  const take = item(e("remove"), "trash", () => remove(screen, comment, place), "menu-danger");
  if (isOwn) return isHere ? [item(e("editcomment"), "pencil-simple", () => place.edit()), take, share] : [share];
  const { address } = comment;
  const { blocked } = people.bond(address);
  const report = () => {
    mobile.vibration.small();
    const essenseData = { item: "post", obj: comment } as const;
    const open = () => void nav.api.load({ id: "complain", inWnd: true, essenseData }).catch(() => {});
    return sdk.user.stateAction(open, undefined, comment.postid, "authorization");
  };
  return [
    ...(user.isItMe(place.author) ? [take] : []),
    share,
    ...(isHere
      ? [
          blocked
            ? item(e("unblockuser"), "prohibit", () => people.unblock(address))
            : item(e("blockuser"), "prohibit", () => people.block(address), "menu-danger"),
          item(e("reportuser"), "flag", report),
        ]
      : []),
  ];
}

async function remove(
  { widgets, e, sdk, platform, user }: Screen<"comments">,
  comment: pComment,
  { removed }: MenuPlace,
): Promise<void> {
  const me = user.address.value;
  const isSure = await widgets.ask(e("e13032"), { btn1text: e("e13034"), btn2text: e("e13035"), btn1kind: "danger" });
  // Another account may have signed in while the question stood
  if (!isSure || user.address.value !== me) return;
  try {
    removed((await sdk.comments.delete(await comment.delete())).actionId);
  } catch (error) {
    platform.errorHandler(error);
  }
}

async function openShare({ e, nav, zsdk }: Screen<"comments">, comment: pComment, hr: string): Promise<void> {
  const { id, postid, parentid, address } = comment;
  const parent = parentid && parentid !== "0" ? parentid : "";
  const form = zsdk.userInfo.getShortForm(address);
  const essenseData = {
    url: `${hr}&commentid=${id}${parent && `&parentid=${parent}`}`,
    caption: e("e13031"),
    sharing: comment.social(e("commentBy", nameOf(form)), form.image),
    embedding: { type: "comment", id: postid, commentid: id, ...(parent && { parentid: parent }) },
  } as const;
  await nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData }).catch(() => {});
}

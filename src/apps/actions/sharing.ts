/** What apps hand to the person to be sent on or posted. They see all of it before it goes anywhere. */
import { safeUrl, schemeOf } from "../../base/safe-url";
import { cut, withoutTags } from "../../base/text";
import type { RecordOf } from "../../payloads/payload";
import { record, text, texts } from "../../payloads/reading";
import { action, type Actions, type Caller, type Given } from "../action";
import { LONGEST } from "../questions";

const MOST_IMAGES = 10;
const MOST_TAGS = 30;
const LONGEST_TAG = 50;

type Wish = ReturnType<typeof read>;

export const actions: Actions = {
  share: action({
    read,
    run: async ({ url, sharing, canmakepost }, from) => {
      const { app, host } = from;
      const link = linkFor(url, from);
      const essenseData = {
        ...(link ? { url: link } : { withouturl: true }),
        caption: app.localization.e("e13133"),
        ...(sharing && { sharing: { ...sharing, tags: tagsFor(sharing, from) } }),
        notincludedRef: true,
        canmakepost,
      };
      await host.inTurn(() => app.nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData }));
    },
  }),

  shareOnCorvella: action({
    read,
    run: async (wish, from) => {
      const { app, host } = from;
      const essenseData = draftOf(wish, from);
      await host.inTurn(async () => {
        let opened: Promise<unknown> | undefined;
        await app.sdk.user.stateAction(() => {
          opened = app.nav.api.load({ id: "share", inWnd: true, history: true, essenseData });
        });
        await opened;
      });
    },
  }),
};

function read(given: Given) {
  const { canmakepost = true, sharing } = given;
  return {
    url: wordsIn(given["url"]).trim(),
    canmakepost: Boolean(canmakepost),
    sharing: typeof sharing === "object" && sharing !== null ? cardOf(record(sharing)) : undefined,
  };
}

function cardOf(from: RecordOf) {
  const words = record(from["text"]);
  const plain = (value: unknown) => withoutTags(wordsIn(value));
  const pictures = [from["image"], ...texts(from["images"])].map((image) => pictureIn(text(image)));
  const [image] = pictures;
  return {
    title: plain(from["title"]),
    text: { body: plain(words["body"]), preview: plain(words["preview"]), title: plain(words["title"]) },
    ...(image && { image }),
    images: pictures.slice(1).filter(Boolean).slice(0, MOST_IMAGES),
    tags: texts(from["tags"])
      .filter(({ length }) => length <= LONGEST_TAG)
      .slice(0, MOST_TAGS),
  };
}

/** Only pictures themselves are long, and those have no blanks. */
function pictureIn(address: string): string {
  return address.length <= LONGEST || /^data:[!-~]+$/.test(address) ? safeUrl(address, "media") : "";
}

function wordsIn(value: unknown): string {
  return cut(text(value), LONGEST);
}

/** The link as people get it. One to our own site leads to the host that is open here. */
function linkFor(url: string, { app }: Caller): string {
  const link = app.nav.ownLinks.formatInternalLinkHref(url);
  return /^https?:$/.test(schemeOf(link)) ? link : "";
}

function tagsFor({ tags }: NonNullable<Wish["sharing"]>, { application }: Caller): readonly string[] {
  return [...tags, application.manifest?.name ?? application.name];
}

function draftOf({ url, sharing }: Wish, from: Caller) {
  const link = linkFor(url, from);
  const words = [sharing?.title, sharing?.text.body].filter(Boolean).map((part) => `${part}\n`);
  return {
    dontsave: true,
    description: [...words, words.length > 0 && link ? "\n" : "", link].join(""),
    images: sharing?.image ? [sharing.image] : (sharing?.images ?? []),
    tags: sharing ? tagsFor(sharing, from) : [],
    ...(link && { url: link }),
  };
}

/** Pictures and videos that the person publishes by way of an app. */
import { CodedError, codeOf } from "../../base/coded-error";
import { parselink } from "../../base/peertube-link";
import { schemeOf } from "../../base/safe-url";
import { action, type Actions } from "../action";
import { missing, textIn, textsIn } from "../given";

const MOST_IMAGES = 10;
/** Pixels, of either side. */
const LARGEST = 1080;
/** Larger than photographs are. A small file can hold a picture that takes all of the memory. */
const MOST_PIXELS = 100_000_000;
const KEY = "appsvideouploading";

let last: Promise<unknown> = Promise.resolve();

/** One picture after the other, whichever apps they are from. */
function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const own = last.then(work);
  last = own.catch(() => {});
  return own;
}

/**
 * How many pixels a picture has. Browsers read that from its first bytes, and paint the picture only when somebody
 * wants to see it.
 */
async function pixelsOf(image: string): Promise<number> {
  const picture = new Image();
  await new Promise((resolve, reject) => {
    picture.addEventListener("load", resolve);
    picture.addEventListener("error", () => reject(new CodedError("picture")));
    picture.src = image;
  });
  return picture.naturalWidth * picture.naturalHeight;
}

export const actions: Actions = {
  "mobile.camera": action({
    needs: ["mobilecamera"],
    read: () => {},
    run: async (_, { app, host }) => {
      if (!app.mobile.supportimagegallery()) throw new CodedError("mobile:camera:notsupported");
      const images = await host.inTurn(() => app.platform.ui.uploadImage());
      if (!images) throw new CodedError("mobile:camera:cancel");
      return { images: images.map((image) => ({ image })) };
    },
  }),

  "images.upload": action({
    account: true,
    read: (given) => textsIn(given, "images", MOST_IMAGES, Infinity),
    run: async (images, { app }) => {
      const { resize } = await import("../../ui/picture-conversion");
      const upload = async (image: string) => {
        try {
          if (schemeOf(image) !== "data:") throw new CodedError("image");
          const small = await inTurn(async () => {
            if ((await pixelsOf(image)) > MOST_PIXELS) throw new CodedError("image");
            return resize(image, LARGEST, LARGEST);
          });
          return { url: await app.sdk.imageUploader.upload(small) };
        } catch (error) {
          return { error: codeOf(error) };
        }
      };
      return Promise.all(images.map(upload));
    },
  }),

  "videos.opendialog": action({
    account: true,
    read: () => {},
    run: (_, { app, host }) =>
      host.inTurn(async () => {
        const essenseData = { isAudio: false, allowHide: false };
        const { handle } = await app.nav.api.load({ id: "uploadpeertube", inWnd: true, essenseData });
        const { added, closed } = handle.clbks;
        const link = await new Promise<string | undefined>((resolve) => {
          added.set(KEY, resolve);
          closed.set(KEY, () => resolve(undefined));
        });
        for (const listeners of [added, closed]) listeners.delete(KEY);
        return link === undefined ? undefined : { link, name: undefined };
      }),
  }),

  "videos.remove": action({
    account: true,
    read: (given) => {
      const url = textIn(given, "url");
      const { host, id } = parselink(url);
      if (!host || !id) throw missing("url");
      return url;
    },
    run: async (url, { app, host }) => {
      const { peertubeHandler, videos } = app.sdk;
      await videos.info([url]);
      const name = videos.storage.get(url)?.data?.original?.name;
      await host.ask({ label: "removeVideoDialog", words: [name, url].filter(Boolean).join("\n") });
      await peertubeHandler.remove(url);
      await videos.clearstorage(url);
    },
  }),
};

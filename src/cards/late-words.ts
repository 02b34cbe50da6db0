/**
 * What posts get after the first of them have been drawn: links in their words, what the linked page says, the way to other languages, and
 * into a collection.
 */
import { parseUrl } from "../base/video-link";
import type { Application } from "../frame/application";
import type { pShare } from "../payloads/shown-post";
import { html, icon, nothing, type Content } from "../ui/html";
import { isWorking, working } from "../ui/working";
import type { CardHost } from "./host";
import "./late-words.css";

export { collecting } from "./collecting";
export { postWords } from "./post-words";

/**
 * Asks what the pages say to which these posts link, and those inside them. `arrived` is called with the id of the row
 * whose page has answered.
 */
export function askPages(
  rows: readonly (readonly [id: string, posts: readonly pShare[]])[],
  { sdk: { remote } }: Pick<Application, "sdk">,
  arrived: (id: string) => void,
): void {
  for (const [id, posts] of rows)
    for (const post of posts) {
      if (!hasPage(post) || remote.storage.has(post.url)) continue;
      void remote.getnew(post.url).then(
        (preview) => preview && arrived(id),
        () => {},
      );
    }
}

/** Whether cards have to ask what the page says. */
function hasPage({ url }: pShare): boolean {
  return /^https?:\/\//i.test(url) && !parseUrl(url).type;
}

interface Reading {
  readonly app: Pick<Application, "localization" | "meta" | "sdk" | "widgets" | "zsdk">;
  readonly e: CardHost["e"];
}

/** The button that translates a post into the reader's language, and back. */
export function translation(txid: string, { app, e }: Reading): Content {
  const { localization, meta, sdk, zsdk } = app;
  const { share } = sdk.translate;
  const written = zsdk.share.get(txid)?.language;
  const read = localization.key;
  if (!written || written === read || !meta.network.translateProxy || !zsdk.userInfo.getmy()) return nothing;
  const isTranslated = share.get(txid) !== undefined;
  const language = isTranslated ? written : read;
  const translate = async () => {
    try {
      await share.request(txid, language);
      share.set(txid, language);
    } catch {
      app.widgets.sitemessage(e("unabletotranslate"));
    }
  };
  const press = ({ currentTarget }: Event) => {
    const button = currentTarget as Element;
    if (!isWorking(button)) void working(button, translate());
  };
  return html`
    <button class="text-button post-translation" @click=${press}>
      ${icon("translate", "small")}${e(isTranslated ? "showOriginal" : "translatePost")}
    </button>
  `;
}

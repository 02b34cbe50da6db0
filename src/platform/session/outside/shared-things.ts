/** What another app of the phone shares with this one: its words and pictures become a message or a post. */
import type { Application } from "../../../frame/application";
import type { SharedIn, SharedIntent, SharedItem } from "../../../page/shell";
import type { MenuItem } from "../../../ui/widgets";

/** As the chat takes them. Pictures and documents are data URLs. */
interface Sharing {
  messages?: string[];
  images?: string[];
  files?: string[];
}

const KINDS: Readonly<Record<string, "images" | "files">> = {
  "image/jpeg": "images",
  "image/jpg": "images",
  "image/png": "images",
  "image/webp": "images",
  "application/pdf": "files",
  "application/msword": "files",
};

export async function receive(app: Application, intent: SharedIntent): Promise<void> {
  const { sharedIn } = app.shell.plugins;
  if (!sharedIn || intent.action === "VIEW") return;
  const sharing = await collect(sharedIn, intent.items ?? []);
  if (intent.exit) sharedIn.leave();
  await app.appready;
  if (!(await app.sdk.pinlock.gate("share"))) return;
  await app.localization.more("interface").catch(() => {});
  const { e } = app.localization;
  // Only the chat takes documents
  const isUsable = sharing.messages ?? sharing.images ?? (hasChat(app) && sharing.files);
  if (!isUsable) return void app.widgets.sitemessage(`${e("e13293")} /ul101`);
  await app.sdk.user.stateAction(() => offer(app, sharing), {});
}

async function collect(plugin: SharedIn, items: readonly (SharedItem | null)[]): Promise<Sharing> {
  const sharing: Sharing = {};
  const contents = await Promise.all(items.map((item) => read(plugin, item ?? {})));
  for (const content of contents) {
    const { text, kind, data } = content;
    if (text) (sharing.messages ??= []).push(text);
    if (kind && data) (sharing[kind] ??= []).push(data);
  }
  return sharing;
}

async function read(plugin: SharedIn, item: SharedItem) {
  const { text, base64 } = item;
  // As iOS calls all pictures
  const type = item.type === "public.image" ? "image/jpeg" : (item.type ?? "");
  const kind = Object.hasOwn(KINDS, type) ? KINDS[type] : undefined;
  const content = kind && (base64 || (await plugin.load(item).catch(reportError)));
  return { text, kind, data: content && `data:${type};base64,${content}` };
}

function hasChat({ meta, sdk }: Application): boolean {
  return Boolean(meta.chat) && sdk.usersettings.meta.chatenabled.value !== false;
}

function offer(app: Application, sharing: Sharing): void {
  const { localization, nav, platform, widgets } = app;
  const { e } = localization;
  const write = () => {
    const { messages: [description] = [], images } = sharing;
    const essenseData = { ...(description && { description }), ...(images && { images }) };
    void nav.api.load({ id: "share", inWnd: true, eid: "postin", essenseData }).catch(() => {});
  };
  // The application may only just have been opened for this, and its chat comes last
  const send = async () => {
    widgets.globalpreloader(true);
    await platform.matrixchat.waitFor();
    widgets.globalpreloader(false);
    const { share } = platform.matrixchat;
    const refused = () => void widgets.sitemessage(`${e("e13293")} /ul102`);
    return share ? share.object(sharing).catch(refused) : refused();
  };
  const item = (text: string, action: () => unknown, more: Partial<MenuItem> = {}): MenuItem => ({
    ...more,
    text,
    action(done) {
      done();
      action();
    },
  });
  widgets.menuDialog({
    items: [
      ...(hasChat(app) ? [item(e("sendToChat"), send, { icon: "chat-circle", class: "itemmain" })] : []),
      ...(sharing.messages || sharing.images ? [item(e("createPost"), write, { icon: "pencil-simple" })] : []),
    ],
  });
}

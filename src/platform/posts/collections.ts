/** Collections of posts: loads and deletes them, opens their editors, and lets people fill one while they read. */
import { Shared } from "../../base/async";
import { CodedError } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import type { HandleOf } from "../../frame/load-record";
import { tell } from "../../page/listeners";
import type { Collection } from "../../payloads/collection";
import { listOf } from "../../payloads/reading";
import type { pCollection } from "../../payloads/shown-collection";
import type { EditedCollection } from "./edited-collection";

type App = Pick<Application, "api" | "deviceStorage" | "nav" | "platform" | "sdk" | "user" | "widgets" | "zsdk">;

/** Nodes may answer from memory for so long after a change: milliseconds. */
const CHANGED = 15 * 60_000;
const CHANGED_KEY = "collectionschanged_";
const MOST = 100;

export class Collections {
  readonly #app: App;
  readonly #edited: EditedCollection;
  /** Open editors by the collection that they change; that of a new one has the empty text. */
  readonly #editors = new Map<string, HandleOf<"newcollection">>();
  readonly #opening = new Shared<HandleOf<"newcollection">>();
  #change = () => {};

  constructor(app: App, edited: EditedCollection) {
    this.#app = app;
    this.#edited = edited;
  }

  // ---------- Reading ----------

  /** The person has changed one, so their own list is asked for anew for a while, also after a restart. */
  async setchanged(address: string): Promise<void> {
    if (address) this.#app.deviceStorage.setItem(CHANGED_KEY + address, String(Date.now()));
  }

  async waschanged(address: string): Promise<boolean> {
    const { deviceStorage, user } = this.#app;
    return user.isItMe(address) && Date.now() - Number(deviceStorage.getItem(CHANGED_KEY + address)) < CHANGED;
  }

  /** Those of an author, with new ones that are still on their way. Deleted ones may be among them. */
  async profile(address: string, count = MOST): Promise<readonly pCollection[]> {
    const { api, platform, zsdk } = this.#app;
    const parameters = [platform.currentBlock, "", count, "", [], [], [], [], [], "", address] as const;
    const update = await this.waschanged(address);
    const { contents } = await zsdk.collection.request(
      async () => {
        const answer = await api.rpc("getprofilecollections", parameters, { rpc: { updateRPCCache: update } });
        // Some nodes give the list alone, and nothing where there is none
        return { contents: listOf(Array.isArray(answer) ? (answer as (typeof answer)["contents"]) : answer.contents) };
      },
      { method: "getprofilecollections", parameters },
      { update },
    );
    const known = zsdk.collection.gets(contents.map(({ txid }) => txid));
    const isNew = ({ actor, editing }: pCollection) => actor === address && !editing;
    // Nodes may list one before its block; until then it is still on its way
    const waiting = new Map(zsdk.collection.tempGet(isNew).map((act) => [act.txid, act]));
    return zsdk.collection.tempAdd(
      known.map((collection) => waiting.get(collection.txid) ?? collection),
      isNew,
    );
  }

  async byids(txids: readonly string[], refresh = false): Promise<readonly pCollection[]> {
    const { collection } = this.#app.zsdk;
    await collection.load(txids, refresh);
    return collection.gets(txids);
  }

  async byid(txid: string, refresh = false): Promise<pCollection> {
    const [found] = await this.byids([txid], refresh);
    if (!found) throw new CodedError("collectionNotFound");
    return found;
  }

  // ---------- Changing ----------

  /** Says by itself when it fails. True once the deletion is on its way. */
  async delete(txid: string): Promise<boolean> {
    const { platform, sdk } = this.#app;
    try {
      await sdk.node.shares.delete(txid);
      return true;
    } catch (error) {
      platform.errorHandler(error);
      return false;
    }
  }

  /** Asks into which collection a post shall go. It is in there once the person has saved that. */
  async addcontent(txid: string): Promise<void> {
    const { nav, platform, user, widgets } = this.#app;
    const address = user.address.value;
    if (!txid || !address) return;
    widgets.globalpreloader(true);
    let own: readonly pCollection[];
    try {
      own = await this.profile(address);
    } catch (error) {
      return platform.errorHandler(error);
    } finally {
      widgets.globalpreloader(false);
    }
    if (own.every(({ deleted }) => deleted)) return this.opennewcollectionwindow("", txid);
    const chosen = await nav.api.ask("collections", { address, count: MOST, select: true, addContent: txid });
    if (chosen) await this.opennewcollectionwindow(chosen.txid, txid);
  }

  /** For a new collection without `editing`. One that is open already comes forward, with all that was done in it. */
  async opennewcollectionwindow(editing = "", addContent = ""): Promise<void> {
    // Two presses in a row mean one window
    const isThere = this.#editors.has(editing) || this.#opening.has(editing);
    const open = () => this.#opening.run(editing, () => this.#open(editing, addContent));
    const editor = this.#editors.get(editing) ?? (await open());
    if (!isThere) return;
    if (addContent) editor.addcontent(addContent);
    editor.show();
  }

  async #open(editing: string, addContent: string): Promise<HandleOf<"newcollection">> {
    const { handle } = await this.#app.nav.api.load({
      id: "newcollection",
      inWnd: true,
      // It waits while the person looks for posts on other pages
      independent: true,
      eid: editing || "new",
      essenseData: { txid: editing, addContent },
    });
    this.#editors.set(editing, handle);
    return handle;
  }

  async unregisternewcollectionwindow(editing = ""): Promise<void> {
    this.#editors.delete(editing);
  }

  /** Shows the editor of the collection that is being filled. */
  async showwindow(): Promise<void> {
    const { current } = this.#edited;
    if (current) this.#editors.get(current.aliasid)?.show();
  }

  // ---------- Filling one while reading ----------

  /** The person fills this collection while they read; without one that ends. */
  async enableEditMode(collection?: Collection, change = () => {}): Promise<void> {
    this.#edited.current = collection;
    this.#change = change;
    tell(this.#edited.changed);
  }

  async addItem(txid: string): Promise<void> {
    this.#edited.current?.contentIds.set(txid);
    this.#tell();
  }

  async removeItem(txid: string): Promise<void> {
    this.#edited.current?.contentIds.remove(txid);
    this.#tell();
  }

  #tell(): void {
    if (!this.#edited.current) return;
    this.#change();
    tell(this.#edited.changed);
  }
}

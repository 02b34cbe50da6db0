/**
 * After an installation the node has to be switched on. That is a command of its own, and the page that has to give it
 * may be loaded anew while the server works, or never hear that it is done. So the tab remembers that the command is
 * still to be given.
 */
import { openDeviceStorage } from "../../page/device-storage";

const session = openDeviceStorage(() => sessionStorage);

export class Installation {
  readonly #key: string;

  /** `server`: its host. It may move to another port, and its node with it. */
  constructor(person: string, server: string) {
    this.#key = `installation ${person} ${server.toLowerCase()}`;
  }

  begin(): void {
    session.setItem(this.#key, "begun");
  }

  /** Answers whether the node is still to be switched on: only to the first who asks. */
  end(): boolean {
    const isOwed = session.getItem(this.#key) !== null;
    session.removeItem(this.#key);
    return isOwed;
  }
}

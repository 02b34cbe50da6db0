/** Signing in and out as it concerns the whole application, in this window and in the others. */
import { installationKey } from "../identity/installation-key";
import { User } from "../identity/user";
import type { Signer } from "../net/proxy-request";
import { hexDecode, hexEncode } from "../base/hex-text";
import { CodedError } from "../base/coded-error";
import { openDeviceStorage } from "../page/device-storage";
import type { CorvellaApplication } from "./application";

export function createUser(app: CorvellaApplication): User {
  const { deviceStorage, shell, meta } = app;
  return new User({
    local: deviceStorage,
    session: openDeviceStorage(() => sessionStorage),
    installationKey: installationKey(shell.plugins.protectedStore),
    oldStorageKey: meta.storedPhraseKey ?? "",
    embedded: meta.embedded,
    status: () => app.Actions.getCurrentAccount()?.getStatus(),
    async entered() {
      app.apps.emit("state", 1);
      app.platform.clear(true);
      await app.platform.prepareUser();
    },
    async left() {
      app.settings.clear();
      leave(app);
      await app.zsdk.clearDevice();
    },
  });
}

/** Nothing of the account may go on in this window. */
function leave({ Actions, platform, apps }: CorvellaApplication): void {
  for (const account of Actions.getAccounts().values()) account.setKeys(null);
  platform.clear();
  platform.matrixchat.destroy();
  apps.emit("state", 0);
}

/** What another window does with the account, this one does, too. */
export function followOtherWindows(app: CorvellaApplication): void {
  const follow = async ({ oldValue, newValue }: StorageEvent): Promise<void> => {
    const { user, platform } = app;
    const mine = user.address.value;
    if (newValue === mine) return;
    if (mine) {
      // An account that this window alone has signed in to stays
      if (oldValue !== mine) return;
      user.drop();
      leave(app);
    }
    if (!mine && !(await user.isState())) return;
    await platform.prepareUser();
    await app.reload({ current: true });
  };
  for (const change of ["create", "change"] as const)
    app.sdk.syncStorage.on(change, "useraddress", (event) => void follow(event).catch(reportError));
}

/** Servers name the text that they want signed. One that asks for what opens another door gets nothing. */
export function proxySigner(user: () => User): Signer {
  return {
    signedIn: () => user().getstate() === 1,
    signature(context) {
      // As it will be read: some other letters turn into Latin ones
      const read = hexDecode(hexEncode(context)).toLowerCase();
      const isForeign = read === "peertube" || read.startsWith("auth:") || /^[\w-]+(?:\.[\w-]+)+$/.test(read);
      if (isForeign) throw new CodedError("context");
      return user().signature(context);
    },
  };
}

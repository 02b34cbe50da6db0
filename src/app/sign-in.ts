/** Signing in and out as it concerns the whole application, in this window and in the others. */
import { SHARED_KEYS } from "../identity/kept-secrets";
import { User } from "../identity/user";
import type { Signer } from "../net/proxy-request";
import { hexDecode, hexEncode } from "../base/hex-text";
import { CodedError } from "../base/coded-error";
import { onDemand } from "../base/on-demand";
import { waitPromise } from "../base/wait";
import { openDeviceStorage } from "../page/device-storage";
import { noteLeaving } from "../platform/session/away";
import type { CorvellaApplication } from "./application";

/** Milliseconds: another window may hold the records or the list of accounts. All still goes as soon as it lets go of them. */
const PATIENCE = 4000;

export function createUser(app: CorvellaApplication): User {
  const { deviceStorage, shell, meta } = app;
  /** Whoever has typed what opens an account needs no PIN for it, and sets a new one. A change between accounts proves nothing. */
  const forgetPin = (address: string) => app.sdk.pinlock.ifSet((lock) => lock.clear(address));
  return new User({
    local: deviceStorage,
    session: openDeviceStorage(() => sessionStorage),
    installationKey: onDemand(async () => {
      const { installationKey } = await import("../identity/installation-key");
      return installationKey(shell.plugins.protectedStore);
    }),
    oldStorageKey: meta.storedPhraseKey ?? "",
    embedded: meta.embedded,
    async time() {
      await app.sdk.node.get.isKnown();
      return new Date(Date.now() + app.platform.timeDifference * 1000);
    },
    // Whom the chain knows is registered, also before the queue is there
    status: () => (app.zsdk.userState.getmy() ? "registered" : app.Actions.getCurrentAccount()?.getStatus()),
    async entered(isProven) {
      if (isProven) await forgetPin(app.user.address.value);
      else await app.sdk.pinlock.ifSet((lock) => lock.check());
      app.apps.emit("state", 1);
      app.platform.clear(true);
      await app.platform.prepareUser();
    },
    async lost() {
      leave(app);
      await app.platform.prepareUser();
      await app.reload({ current: true });
    },
    late: (letIn) => void app.appready.then(letIn).then(() => app.followOthers()),
    mayRemain: () =>
      void app.localization
        .more("interface")
        .then(() => app.widgets.sitemessage(app.localization.e("secretMayRemain"), { delay: "inf" }), reportError),
    leaving: async () => {
      if (shell.plugins.push) await Promise.race([forgetDevice(app), waitPromise(PATIENCE)]).catch(reportError);
    },
    async left(address, comesBack) {
      noteLeaving(app.settings, address, comesBack);
      if (comesBack) await app.sdk.pinlock.ifSet((lock) => lock.forget(address));
      else {
        void forgetPin(address);
        // Words that nobody was asked about wait for whoever has written them
        app.settings.clear("");
      }
      leave(app, comesBack);
      await Promise.race([app.zsdk.clearDevice(), waitPromise(PATIENCE)]);
    },
  });
}

/** Nobody is signed in afterwards, so the phone shows no more notices of any of its accounts. Proxies forget only who asks them to. */
async function forgetDevice({ sdk, user }: CorvellaApplication): Promise<void> {
  const forgetOther = async (address: string) => sdk.push.forget(await sdk.pool.dumpKey(address));
  const others = (await sdk.pool.members()).filter((address) => !user.isItMe(address));
  await Promise.allSettled([sdk.push.destroy(), ...others.map(forgetOther)]);
}

/**
 * Nothing of the account may go on in this window, and no question that it was asked may be answered by the next one. Only what the person
 * has sent already still goes out if the account `comesBack`.
 */
function leave(app: CorvellaApplication, comesBack = false): void {
  const { platform, apps, nav, widgets } = app;
  nav.closeWindows();
  widgets.closeQuestions();
  if (!comesBack) takeKeys(app);
  platform.clear();
  platform.matrixchat.destroy();
  apps.emit("state", 0);
  apps.destroy();
}

/** From all accounts but the present one, if there is one. */
function takeKeys({ Actions, user }: CorvellaApplication): void {
  for (const [address, account] of Actions.getAccounts()) if (!user.isItMe(address)) account.setKeys(null);
}

/**
 * Who is signed out in another window is signed out here. A window without an account of its own also takes the one that another window
 * has signed in to; everybody else stays who they are.
 */
export function followOtherWindows(app: CorvellaApplication): void {
  const { user, platform, sdk, scope, shell } = app;
  /** Whom the page was drawn for, while something has changed that it hasn't caught up with. */
  let shown: string | undefined;
  const catchUp = async (): Promise<void> => {
    if (shown === undefined) return;
    if (!user.isEntering) await user.isState();
    // Who has just come may have a PIN
    void sdk.pinlock.ifSet((lock) => lock.check());
    const before = shown;
    shown = undefined;
    // Who signs in here at this moment is who they want to be
    if (user.isEntering || before === user.address.value) return;
    await platform.prepareUser();
    await app.reload({ current: true });
  };
  let last = Promise.resolve();
  const follow = (): Promise<void> => {
    // Any screen that asks who is here may have met the other window's account before its news came
    shown ??= platform.preparedFor ?? user.address.value;
    if (user.endIfSignedOut()) leave(app);
    // It may be one that this window has left for another
    else takeKeys(app);
    return (last = last.then(catchUp).catch(reportError));
  };
  app.followOthers = follow;
  // Shells have one window, and where they keep the key isn't ready yet
  if (shell.kind !== "web") return;
  // Until it is known who is here, nobody can have left
  void user.isState().then(() => {
    for (const key of SHARED_KEYS)
      for (const change of ["create", "change"] as const) sdk.syncStorage.on(change, key, () => void follow());
    // A page that the browser had put aside has heard nothing
    scope.listen(window, "pageshow", ({ persisted }) => {
      if (persisted) void follow();
    });
  });
}

/** Servers name the text that they want signed. One that asks for what opens another door gets nothing. */
export function proxySigner(user: () => User): Signer {
  return {
    signedIn: () => user().getstate() === 1,
    signature(context) {
      // As it will be read: some other letters turn into Latin ones
      const read = hexDecode(hexEncode(context)).toLowerCase();
      // Mini-apps get their id signed, alone or behind a text and a slash. Alone, one without a dot looks like any session
      const isForeign = read === "peertube" || read.startsWith("auth:") || /(?:\/|^(?=.*\.))[\w.-]+$/.test(read);
      if (isForeign) throw new CodedError("context");
      return user().signature(context);
    },
  };
}

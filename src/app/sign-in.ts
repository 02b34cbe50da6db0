/** Signing in and out as it concerns the whole application, in this tab and in the others. */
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

/**
 * Milliseconds that signing out waits: another tab may be using the records or the list of accounts. They are cleared
 * all the same, once it lets go of them.
 */
const PATIENCE = 4000;

export function createUser(app: CorvellaApplication): User {
  const { deviceStorage, shell, meta } = app;
  /**
   * Deletes an account's PIN. Whoever has typed the account's words or key doesn't need it, and sets a new one. A
   * change between accounts of the device doesn't prove as much.
   */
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
        // Only what belongs to no account. What the account hasn't sent waits for it, as nobody was asked about that
        app.settings.clear("");
      }
      leave(app, comesBack);
      await Promise.race([app.zsdk.clearDevice(), waitPromise(PATIENCE)]);
    },
  });
}

/** After a sign-out the phone gets no push messages for any of its accounts. Each has to ask proxies to forget it. */
async function forgetDevice({ sdk, user }: CorvellaApplication): Promise<void> {
  const forgetOther = async (address: string) => sdk.push.forget(await sdk.pool.dumpKey(address));
  const others = (await sdk.pool.members()).filter((address) => !user.isItMe(address));
  await Promise.allSettled([sdk.push.destroy(), ...others.map(forgetOther)]);
}

/**
 * Ends all that goes on for the account in this tab, and closes its open questions, so that the next account can't
 * answer them. If the account `comesBack`, its queue keeps the keys and sends what the person has already written.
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

/** Takes the keys out of the queues of all accounts but the present one. */
function takeKeys({ Actions, user }: CorvellaApplication): void {
  for (const [address, account] of Actions.getAccounts()) if (!user.isItMe(address)) account.setKeys(null);
}

/**
 * Signs out here the account that was signed out in another tab. A tab without an account of its own also takes the one
 * that signs in elsewhere; all others keep theirs.
 */
export function followOtherWindows(app: CorvellaApplication): void {
  const { user, platform, sdk, scope, shell } = app;
  /** The account that the page still shows, while it hasn't taken over another tab's change. */
  let shown: string | undefined;
  const catchUp = async (): Promise<void> => {
    if (shown === undefined) return;
    if (!user.isEntering) await user.isState();
    // The account that has just come may have a PIN
    void sdk.pinlock.ifSet((lock) => lock.check());
    const before = shown;
    shown = undefined;
    // Somebody who signs in here at this moment wants that account, and not the other tab's
    if (user.isEntering || before === user.address.value) return;
    await platform.prepareUser();
    await app.reload({ current: true });
  };
  let last = Promise.resolve();
  const follow = (): Promise<void> => {
    // Not whom `user` names: if a screen has just asked it, it has already taken the other tab's account
    shown ??= platform.preparedFor ?? user.address.value;
    if (user.endIfSignedOut()) leave(app);
    // The account that was signed out may be one that this tab has left for another. Its queue still has the keys
    else takeKeys(app);
    return (last = last.then(catchUp).catch(reportError));
  };
  app.followOthers = follow;
  // Shells have one window only, and the place where they keep the key isn't ready yet
  if (shell.kind !== "web") return;
  // Until it is known who is here, nobody can have left
  void user.isState().then(() => {
    for (const key of SHARED_KEYS)
      for (const change of ["create", "change"] as const) sdk.syncStorage.on(change, key, () => void follow());
    // The browser may show a page again that it had put aside, and that has heard nothing meanwhile
    scope.listen(window, "pageshow", ({ persisted }) => {
      if (persisted) void follow();
    });
  });
}

/** Signs the text that a server names. One with which the server could sign in elsewhere as this person is refused. */
export function proxySigner(user: () => User): Signer {
  return {
    signedIn: () => user().getstate() === 1,
    signature(context) {
      // As it will be signed: that turns some other letters into Latin ones
      const read = hexDecode(hexEncode(context)).toLowerCase();
      // What mini-apps get signed is their id, alone or after a text and a slash. An id alone is only known by its dot:
      // without one it looks like the text for any session
      const isForeign = read === "peertube" || read.startsWith("auth:") || /(?:\/|^(?=.*\.))[\w.-]+$/.test(read);
      if (isForeign) throw new CodedError("context");
      return user().signature(context);
    },
  };
}

/** Who wants push messages on which device. This proxy remembers it, but has no service that would send any. */
import type { ProxyPaths, PushRegistration } from "../../src/net/wire/proxy";
import { done } from "./bustle";

type Answers = {
  readonly [
    Path in keyof ProxyPaths as Path extends `${"firebase" | "miniapp" | "notifications"}/${string}` ? Path : never
  ]: (data: ProxyPaths[Path]["data"], person: string) => ProxyPaths[Path]["answer"];
};

/** The figures count what was sent since then. */
const START = Date.now() - 86_400_000;
/** On the phone and on the web. */
const APPLICATIONS = ["org.corvella.app", "corvella.example"] as const;

/** `newest` answers the id of the post that the latest push message is said to have told of. */
export function pushPaths(newest: () => string): Answers {
  let registrations: readonly (PushRegistration & { readonly person: string })[] = [];
  const miniapps = new Map<string, string>();
  const remove = (matches: (one: PushRegistration & { readonly person: string }) => boolean) => {
    registrations = registrations.filter((one) => !matches(one));
    return {};
  };
  return {
    "firebase/info": () => ({ id: APPLICATIONS.join(",") }),
    "firebase/mytokens": ({ device }, person) => ({
      tokens: registrations
        .filter((one) => one.person === person && one.device === device)
        .map(({ token, id }) => ({ token, id })),
    }),
    "firebase/set": (registration, person) => {
      remove(({ token, id }) => token === registration.token && id === registration.id);
      registrations = [...registrations, { ...registration, person }];
      return {};
    },
    "firebase/settings": ({ device, settings }, person) => {
      registrations = registrations.map((one) =>
        one.person === person && one.device === device ? { ...one, settings } : one,
      );
      return {};
    },
    "firebase/revokedevice": ({ device }, person) => remove((one) => one.person === person && one.device === device),
    "miniapp/addToken": ({ appId, address }) => {
      const token = `${appId} ${address}`;
      miniapps.set(token, address);
      return { token, address };
    },
    "miniapp/checkToken": ({ appId, address }) => ({ exists: miniapps.has(`${appId} ${address}`) }),
    "notifications/stats": () => {
      const kinds = Object.entries({ comments: 5, answers: 9, followers: 30, coins: 50 });
      const sent = kinds.map(([kind, rate]) => [kind, Math.floor(done(START, Date.now()) / rate)]);
      return {
        devices: { registered: registrations.length, miniapps: miniapps.size },
        sent: Object.fromEntries(sent) as object,
        failed: String(Math.floor(done(START, Date.now()) / 400)),
        latest: `corvella://post?s=${newest()}`,
      };
    },
    "firebase/revoke": ({ token }, person) => remove((one) => one.person === person && one.token === token),
  };
}

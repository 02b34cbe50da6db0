/** All that belongs to one's own account, in its order. Entries whose screens aren't built aren't there. */
import type { Screen } from "../../frame/screen";
import type { ScreenId } from "../../frame/screen-ids";
import type { LabelKey } from "../../localization/texts";
import type { UserStateRecord } from "../../net/wire/records";
import { tenths } from "../../page/tenths";
import type { IconName } from "../../ui/icon-names";

/** Lists and notices that the hub draws itself; all others are screens. */
export type Own = "followers" | "following" | "blocking" | "fillUser";

export interface Entry {
  readonly id: string;
  readonly name: string;
  readonly icon: IconName;
  readonly report: Own | ScreenId;
  /** The entry stands in the list. An address opens it in any case. */
  readonly isListed: boolean;
  /** The entry also stands in the field that takes the list's place on phones. */
  readonly isOffered: boolean;
  /** Stands beside the name, on phones. */
  readonly value?: string;
  /** The entry leads to a page of its own. */
  readonly leaves?: true;
  /** On phones it has a window of its own. */
  readonly alone?: true;
}

interface Plan {
  readonly id: string;
  readonly label: LabelKey | { readonly text: string };
  readonly icon: IconName;
  readonly report: Own | ScreenId;
  readonly if?: boolean;
  readonly listed?: boolean;
  readonly hidden?: true;
  readonly value?: string | false;
  readonly leaves?: true;
  readonly alone?: true;
}

export function entriesOf(screen: Screen<"userpage">, state: UserStateRecord | undefined): readonly Entry[] {
  const { app, Actions, e, errors, platform, sdk, user, zsdk } = screen;
  const { mobileview, zeltdisable, shell } = app;
  const isSignedIn = user.getstate() !== 0;
  const isValid = user.validate();
  const isThere = sdk.user.myaccauntdeleted() === undefined;
  const me = zsdk.userInfo.getmy();
  const count = (number = 0) => number !== 0 && number.toLocaleString(app.localization.tag);
  const account = Actions.getCurrentAccount();
  const balance = account?.actualBalance(account.allAddresses()).actual ?? 0;
  const reputation = state?.reputation ?? 0;
  const points = reputation !== 0 && tenths(reputation);
  // The entry is called after the limits: a number alone would be taken for one
  const standing = state?.trial
    ? [points, e("stp")].filter(Boolean).join(" · ")
    : points && e("labelled", { label: e("srep"), value: points });
  const canEarn = !zeltdisable && isValid && sdk.users.checkMonetizationOpportunity(user.address.value);

  const plans: readonly Plan[] = [
    {
      id: "registration",
      label: "createnew",
      icon: "user-plus",
      report: "registration",
      if: !isSignedIn,
      leaves: true,
    },
    { id: "authorization", label: "signin", icon: "key", report: "authorization", if: !isSignedIn, leaves: true },
    {
      id: "test",
      label: errors.connection() ? "e13185" : "e13184",
      icon: "user-circle",
      report: "fillUser",
      if: isSignedIn && !isValid,
      listed: isThere,
    },
    {
      id: "notifications",
      label: "notifications",
      icon: "bell",
      report: "notifications",
      listed: isThere,
      alone: true,
    },
    { id: "ustate", label: "limits", icon: "chart-bar", report: "ustate", listed: isThere, value: standing },
    {
      id: "wallet",
      label: "rwallet",
      icon: "wallet",
      report: "wallet",
      listed: !zeltdisable,
      value: balance !== 0 && platform.mp.coin(balance),
      alone: true,
    },
    { id: "boosts", label: "boosts_title", icon: "lightning", report: "boosts", if: !zeltdisable, listed: isThere },
    {
      id: "earnings",
      label: "monetization_Monetization",
      icon: "coins",
      report: "earnings",
      if: canEarn,
      listed: isThere,
      hidden: true,
    },
    {
      id: "followers",
      label: "followers",
      icon: "users",
      report: "followers",
      listed: mobileview && isThere,
      value: count(me?.subscribers_count),
    },
    {
      id: "following",
      label: "following",
      icon: "user-check",
      report: "following",
      listed: mobileview && isThere,
      value: count(me?.subscribes_count),
    },
    {
      id: "blocking",
      label: "blockedusers",
      icon: "prohibit",
      report: "blocking",
      listed: mobileview && isThere,
      value: count(me?.blockings_count),
    },
    { id: "test", label: "e13186", icon: "pencil-simple", report: "test", if: isValid, listed: isThere },
    { id: "usersettings", label: "rsettings", icon: "gear-six", report: "usersettings" },
    { id: "accounts", label: "raccounts", icon: "user-switch", report: "accounts" },
    {
      id: "easynode",
      label: "easyNode_e10000",
      icon: "hard-drives",
      report: "nodecontrol",
      if: shell.kind === "desktop",
      hidden: true,
    },
    { id: "system16", label: "rsystem", icon: "monitor", report: "system16", hidden: true },
    {
      id: "staking",
      label: { text: "Zeltcoin" },
      icon: "zelt",
      report: "staking",
      if: !zeltdisable,
      listed: mobileview,
    },
    {
      id: "videoCabinet",
      label: "videoCabinet",
      icon: "video-camera",
      report: "videoCabinet",
      if: isValid,
      listed: isThere,
      alone: true,
    },
  ];
  return plans
    .filter(({ if: isFor = true }) => isFor)
    .map(({ label, listed = true, hidden, value, if: _, ...plan }) => ({
      ...plan,
      name: typeof label === "string" ? e(label) : label.text,
      isListed: listed,
      isOffered: !hidden,
      ...(mobileview && value && { value }),
    }));
}

/** In which groups the settings screen shows what people may choose. */
import type { Application } from "../../frame/application";
import type { SettingKey } from "./user-settings";

/** A heading of the settings screen with what stands under it. */
export interface SettingGroup {
  readonly name: string;
  readonly class?: string;
  readonly options: readonly SettingKey[];
}

/** What this device can't do is left out. */
export function settingGroups(
  app: Pick<Application, "localization" | "meta" | "mobileview" | "shell" | "zeltdisable">,
): readonly SettingGroup[] {
  const { localization, meta, zeltdisable, mobileview, shell } = app;
  const { e } = localization;
  const coins: readonly SettingKey[] = zeltdisable ? [] : ["win", "transactions"];
  const notices: readonly SettingKey[] = ["upvotes", "downvotes", "comments", "answers", "followers", "commentScore"];
  const ofShell: Readonly<Record<string, readonly SettingKey[]>> = {
    desktop: ["autostart"],
    web: ["openlinksinelectron"],
  };
  const chat: SettingGroup = {
    name: e("interface"),
    options: ["chatenabled", ...(mobileview ? (["interfacemobilelayoutmenu"] as const) : [])],
  };
  return [
    { name: e("posts"), class: "posts", options: ["preview", "commentsOrder"] },
    { name: e("notifications"), class: "notifications", options: ["sound", ...coins, ...notices] },
    {
      name: e("video"),
      options: ["embedvideo", "videoautoplay2", "videop2p", ...(shell.channels ? (["videoTranscoding"] as const) : [])],
    },
    { name: e("captionUserStats"), options: ["sendUserStatistics"] },
    { name: e("system"), options: ["useanimations", ...(ofShell[shell.kind] ?? [])] },
    ...(meta.chat ? [chat] : []),
  ];
}

/** Where the application and the network's node can be had, by system. What the deployment says comes over what is built in. */
import type { Application } from "../../frame/application";
import type { LabelKey } from "../../localization/texts";
import type { ApplicationDownload } from "../../page/configuration";
import type { IconName } from "../../ui/icon-names";

export interface Build extends ApplicationDownload {
  /** The system. */
  readonly id: string;
  readonly appname: string;
  readonly text: { readonly name: string; readonly download: string; readonly label: string };
  readonly icon: IconName;
  /** A phone's. */
  readonly modile?: boolean;
  readonly hreflabel?: LabelKey;
  readonly githublabel?: LabelKey;
}

export type BuildGroup = "ui" | "node";
export type Builds = Readonly<Record<string, Build>>;

export function buildsOf(
  { localization: { e }, meta }: Pick<Application, "localization" | "meta">,
  group: BuildGroup = "ui",
): Builds {
  const phone = e("e132221");
  const computer = e("e13222");
  const node = e("e13226");
  const systems = {
    ui: {
      android: {
        text: { name: "Android", download: phone, label: e("e132233") },
        icon: "fa-android",
        modile: true,
        hreflabel: "downloadplaystore",
        githublabel: "downloadgithub",
      },
      ios: {
        text: { name: "iOS", download: phone, label: e("e132233ios") },
        icon: "fa-apple",
        modile: true,
        hreflabel: "installpwa",
      },
      windows: { text: { name: "Windows", download: computer, label: e("e13223") }, icon: "fa-windows" },
      macos: { text: { name: "macOS", download: computer, label: e("e132232") }, icon: "fa-apple" },
      linux: { text: { name: "Linux", download: computer, label: e("e13224") }, icon: "fa-linux" },
    },
    node: {
      windows: { text: { name: "Windows", download: node, label: e("e13227") }, icon: "fa-windows" },
      linux: { text: { name: "Linux", download: node, label: e("e13228") }, icon: "fa-linux" },
    },
  } as const satisfies Record<BuildGroup, Record<string, Omit<Build, "id" | "appname">>>;
  const appname = group === "ui" ? meta.displayName : e("e13225");
  return Object.fromEntries(
    Object.entries(systems[group]).map(([id, system]) => [
      id,
      { appname, ...system, ...meta.applications?.[group]?.[id], id },
    ]),
  );
}

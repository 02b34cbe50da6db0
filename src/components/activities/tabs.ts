/** The tabs of the activity log, and which activities a node is asked for in each. */
import type { LabelKey } from "../../localization/texts";

interface Tab {
  readonly label: LabelKey;
  /**
   * The node's names for these activities; an empty list asks for all. Without a list the device knows them by itself.
   */
  readonly filters?: readonly string[];
}

export const TABS = {
  all: { label: "rall", filters: [] },
  interactions: { label: "rinteractions", filters: ["contentscore", "boost", "commentscore"] },
  comment: { label: "rcomment", filters: ["comment", "answer"] },
  subscriber: { label: "rsubscriber", filters: ["subscriber"] },
  blocking: { label: "rblocking", filters: ["blocking"] },
  video: { label: "rvideo" },
  pending: { label: "rpending" },
} as const satisfies Readonly<Record<string, Tab>>;

export type TabId = keyof typeof TABS;
export const TAB_IDS = Object.keys(TABS) as readonly TabId[];

export function isTab(id: unknown): id is TabId {
  return typeof id === "string" && Object.hasOwn(TABS, id);
}

export function filtersOf(tab: TabId): readonly string[] | undefined {
  const { filters }: Tab = TABS[tab];
  return filters;
}

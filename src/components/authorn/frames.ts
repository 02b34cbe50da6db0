/** The two ways in which addresses name what an author's page shows. Links of both have been shared for years. */
import type { Parameters } from "../../frame/href";
import type { LabelKey } from "../../localization/texts";

export type Section = Feed | People | "contents" | "post" | "info";
type Feed = "common" | "video" | "articles" | "audio";
export type People = "followers" | "following" | "blocking";

export interface View {
  readonly section: Section;
  /** What is looked for among the author's posts: words or tags. */
  readonly words: string;
  readonly tags: readonly string[];
  /** The single post that is read, or the one with which a list begins. */
  readonly material: string;
}

export interface Tab {
  readonly section: Section;
  readonly label: LabelKey;
  readonly own?: { readonly label?: LabelKey; readonly only?: true };
}

export interface Frame {
  readonly tabs: readonly Tab[];
  read(address: Parameters): View;
  write(view: Partial<View>): Parameters;
}

const BETWEEN_TAGS = /[,.!?;:() \n\r]+/;

export function tagsIn(text: string): readonly string[] {
  return [...new Set(text.replaceAll("#", "").split(BETWEEN_TAGS).filter(Boolean))];
}

export function isFeed(section: Section): section is Feed {
  return section === "common" || section === "video" || section === "articles" || section === "audio";
}

export function isSearch({ words, tags }: View): boolean {
  return words !== "" || tags.length > 0;
}

const search = ({ ssa = "", ssat = "" }: Parameters) => ({ words: ssa, tags: ssa ? [] : tagsIn(ssat) });
const written = ({ words, tags = [] }: Partial<View>): Parameters =>
  words ? { ssa: words } : tags.length > 0 ? { ssat: tags.join(" ") } : {};

/** Links that name a kind of posts, such as `video=1`. */
const kinds: Frame = {
  tabs: [
    { section: "common", label: "uposts" },
    { section: "video", label: "video" },
    { section: "articles", label: "longreads" },
    { section: "audio", label: "audio" },
  ],
  read: (address) => {
    const { video, read, audio } = address;
    const section = video ? "video" : read ? "articles" : audio ? "audio" : "common";
    const wanted = section === "common" ? search(address) : { words: "", tags: [] };
    return { section, ...wanted, material: "" };
  },
  write: (view) => {
    const names: Partial<Record<Section, string>> = { video: "video", articles: "read", audio: "audio" };
    const name = view.section && names[view.section];
    return name ? { [name]: "1" } : written(view);
  },
};

const REPORTS: Readonly<Record<string, Section>> = {
  shares: "common",
  followers: "followers",
  following: "following",
  blocking: "blocking",
  contents: "contents",
  post: "post",
  info: "info",
};

/** Links of the older page, which name a "report": posts, or a list of people. */
const reports: Frame = {
  tabs: [
    { section: "common", label: "uposts", own: { label: "myuposts" } },
    { section: "followers", label: "followers" },
    { section: "following", label: "following" },
    { section: "blocking", label: "blockedusers", own: { only: true } },
  ],
  read: (address) => {
    const { report = "", mt = "" } = address;
    const section = (Object.hasOwn(REPORTS, report) && REPORTS[report]) || "common";
    const wanted = section === "common" ? search(address) : { words: "", tags: [] };
    return { section, ...wanted, material: mt };
  },
  write: (view) => {
    const [report = "shares"] = Object.entries(REPORTS).find(([, section]) => section === view.section) ?? [];
    return { report, ...(view.material && { mt: view.material }), ...written(view) };
  },
};

export const frames = { kinds, reports };

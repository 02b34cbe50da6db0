/** The places of the page, by the names under which `app.el` gives them. All of them stand in `index.html`. */

/** Key of `app.el` and id of the element. */
export const ELEMENT_IDS = {
  camera: "camera",
  content: "content",
  miniapps: "miniappscnt",
  app: "application",
  header: "headerWrapper",
  menu: "menuWrapper",
  toppanel: "panelWrapper",
  navigation: "navigationWrapper",
  footer: "footerWrapper",
  windows: "windowsContainer",
  electronnav: "electronnavContainer",
  preloader: "globalpreloader",
  topsmallpreloader: "topsmallpreloader",
} as const;

export type ElementKey = keyof typeof ELEMENT_IDS;
export type PageElements = Readonly<Record<ElementKey, HTMLElement>>;

/** Finds all places; one that the page lacks is made, so that nobody has to ask. */
export function findPageElements(page: Document): PageElements {
  const find = (id: string) => {
    const found = page.getElementById(id);
    if (found) return found;
    const made = page.createElement("div");
    made.id = id;
    page.body.append(made);
    return made;
  };
  return Object.fromEntries(Object.entries(ELEMENT_IDS).map(([key, id]) => [key, find(id)])) as PageElements;
}

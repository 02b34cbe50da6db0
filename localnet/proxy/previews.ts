/**
 * What a proxy tells of a linked page. The sites that people of the seeded world link to exist nowhere, so their pages are made
 * up from their addresses; of others nothing is known, since the local network asks no outside server.
 */
export interface Preview {
  readonly title: string;
  readonly description: string;
  readonly image: string;
}

const PICTURES = ["coast", "desk", "hills", "letters", "river", "telescope", "tools", "vases"] as const;

/** `pictures` is the address of the folder of pictures. */
export function previewPage(link: string, pictures: string): Preview | undefined {
  if (!URL.canParse(link)) return undefined;
  const { hostname, pathname } = new URL(link);
  if (!hostname.endsWith(".example")) return undefined;
  const words = pathname.split("/").at(-1)?.replace(/[-_]+/g, " ") || hostname;
  const picture = PICTURES[pathname.length % PICTURES.length] ?? "coast";
  return {
    title: words.charAt(0).toUpperCase() + words.slice(1),
    description: `A page of ${hostname}`,
    image: new URL(`${picture}.svg`, pictures).href,
  };
}

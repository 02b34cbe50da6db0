/**
 * Links into the distributed file network say nothing of what they lead to. Films there are played in the post, so a
 * gateway is asked.
 */
const FILE = /ipfs\/([\dA-Z[\\\]^_`a-z]+)/;
const MARK = "?type=video";
const FILMS = ["video/mp4", "video/ogg", "video/webm"];

/** The link under which posts know the film; nothing for everything else. */
export async function filmAt(link: string, gateway = ""): Promise<string | undefined> {
  const file = FILE.exec(link)?.[1];
  if (!file || !gateway || link.endsWith(MARK)) return undefined;
  const answer = await fetch(`${gateway}ipfs/${file}`, { method: "HEAD" }).catch(() => undefined);
  return FILMS.includes(answer?.headers.get("content-type") ?? "") ? link + MARK : undefined;
}

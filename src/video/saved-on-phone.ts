/** Keeps posts as files of the phone's application: a folder each, with the words, the pictures in them and the video in one quality. */
import { toDataURL } from "../base/base64";
import { CodedError } from "../base/coded-error";
import { PICTURE_START, pictureType } from "../base/picture-type";
import { fieldsOf } from "../page/device-record";
import type { OwnFiles } from "../page/shell";
import { record, text, texts } from "../payloads/reading";
import { pictureOf, type PlayableVideo } from "../player/video-records";
import { latestFirst, type Progress, type SavedPlace, type SavedPost, type SavedVideo } from "./saved-place";

const POSTS = "posts";
const RECORD = "share.json";
/** Milliseconds for a picture. */
const PATIENCE = 60_000;

export class SavedOnPhone implements SavedPlace {
  readonly #files: OwnFiles;
  #isTidy = false;

  constructor(files: OwnFiles) {
    this.#files = files;
  }

  async list(): Promise<{ readonly saved: readonly string[] }> {
    const folders = (await this.#files.list(POSTS)).filter(({ isFolder }) => isFolder);
    const posts = await Promise.all(folders.map(({ name }) => this.#find(name).catch(() => undefined)));
    this.#isTidy = true;
    return { saved: latestFirst(posts.filter((post) => post !== undefined)) };
  }

  async #find(id: string): Promise<SavedPost | undefined> {
    const files = await this.#files.list(`${POSTS}/${id}`);
    const post = files.some(({ name }) => name === RECORD) ? await this.read(id) : undefined;
    // The record comes last: what lacks it was cut off together with an earlier run of the application
    if (!post && !this.#isTidy) await this.delete(id);
    return post;
  }

  async read(id: string): Promise<SavedPost | undefined> {
    const fields = fieldsOf(await this.#files.read(`${POSTS}/${id}/${RECORD}`)) ?? {};
    const { share, addresses, own, user, timestamp } = fields;
    if (!share) return undefined;
    const kept = { id, share: record(share), user: record(user), timestamp: text(timestamp) };
    return addresses ? { ...kept, addresses: texts(addresses), ...(typeof own === "number" && { own }) } : kept;
  }

  async readVideo(id: string, video?: string): Promise<SavedVideo | undefined> {
    const videos = `${POSTS}/${id}/videos`;
    const wanted = video ?? (await this.#files.list(videos))[0]?.name;
    if (!wanted) return undefined;
    const folder = `${videos}/${wanted}`;
    const [info, files] = await Promise.all([
      this.#files.read(`${folder}/info.json`).catch(() => ""),
      this.#files.list(folder).catch(() => []),
    ]);
    const src = files.find(({ name }) => name.endsWith(".mp4"))?.url;
    const details = record(fieldsOf(info)?.["videoDetails"]);
    return src && text(details["uuid"]) ? { src, details: details as unknown as PlayableVideo } : undefined;
  }

  async write(post: SavedPost): Promise<void> {
    await this.#files.write(`${POSTS}/${post.id}/${RECORD}`, JSON.stringify(post)).catch((cause: unknown) => {
      throw new CodedError("disk", { cause });
    });
  }

  writeImages(_: string, images: readonly string[]): Promise<readonly string[]> {
    return Promise.all(images.map((image) => inlined(image).catch(() => image)));
  }

  async writeVideo(id: string, video: PlayableVideo, quality: number, progress: Progress): Promise<boolean> {
    const files = video.streamingPlaylists?.[0]?.files;
    const address = files?.find(({ resolution }) => resolution.id === quality)?.fileDownloadUrl;
    if (!address) throw new CodedError("fileDownloadUrl");
    const folder = `${POSTS}/${id}/videos/${video.uuid}`;
    const picture = pictureOf(video);
    const thumbnail = await (picture
      ? this.#files.download(picture, `${folder}/${picture.split("/").at(-1)}`).catch(() => picture)
      : undefined);
    const videoDetails = { ...video, previewPath: thumbnail };
    await this.#files.write(`${folder}/info.json`, JSON.stringify({ thumbnail, videoDetails }));
    await this.#files.download(address, `${folder}/${quality}.mp4`, progress);
    return true;
  }

  delete(id: string): Promise<void> {
    return this.#files.remove(`${POSTS}/${id}`);
  }
}

async function inlined(image: string): Promise<string> {
  const answer = await fetch(image, { signal: AbortSignal.timeout(PATIENCE) });
  if (!answer.ok) throw new CodedError(answer.status);
  const picture = await answer.blob();
  const type = pictureType(new Uint8Array(await picture.slice(0, PICTURE_START).arrayBuffer()));
  if (!type) throw new CodedError("gone");
  return toDataURL(picture.slice(0, picture.size, type));
}

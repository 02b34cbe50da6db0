/**
 * What the signed-in person does on the network's video servers: uploads, imports, live streams, and changes to what is there. Each account
 * has one server for its own work, which is chosen with the first question.
 *
 *     const uploader = await sdk.peertubeHandler.uploader(file, { loadProgress });
 *     const link = await uploader.uploadChunked();
 *
 * Failures carry a server's status, its own code or one of those for which the catalogue has a text `pterror_CODE`.
 */
import { CodedError, codeOf } from "../base/coded-error";
import type { OnDemand } from "../base/on-demand";
import type { Application } from "../frame/application";
import type { WholeAnswer } from "../page/sending";
import { listOf, record, text } from "../payloads/reading";
import { composeLink, parselink } from "../base/peertube-link";
import { contentOf, reach, ServerRefusal, statusOf, type FormValue, type Question } from "./requests";
import { allServers, best } from "./server-choice";
import { Sessions } from "./sessions";
import {
  unfinishedUploads,
  VideoUploader,
  type Chunk,
  type Progress,
  type UploadHooks,
  type UploadServer,
  type VideoFile,
} from "./uploader";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly peertubeHandler: OnDemand<PeerTubeTessarine>;
  }
}

type App = Pick<Application, "api" | "deviceStorage" | "platform" | "sdk" | "shell" | "user" | "zsdk">;

interface At {
  /** Without it the account's own server is asked. */
  readonly host?: string | undefined;
}

export interface VideoAccount {
  readonly host: string;
  readonly channelId: string;
  /** Bytes; a negative one has no limit. */
  readonly videoQuotaDaily: number;
  readonly videoQuota: number;
  readonly username: string;
  readonly isNewUser: boolean;
}

export interface Quota extends VideoAccount {
  readonly videoQuotaUsedDaily: number;
  readonly videoQuotaUsed: number;
  /** What is left today. */
  readonly quotanow: number;
}

export interface LiveVideo {
  readonly id: string;
  readonly uuid: string;
  readonly host: string;
  readonly formattedLink: string;
}

/** What streaming software needs. Whoever has the key streams in the person's name. */
export interface LiveInfo {
  readonly uuid: string;
  readonly rtmpUrl: string;
  readonly streamKey: string;
}

export interface VideoChange {
  readonly image?: Blob;
  readonly name?: string;
  readonly description?: string;
  readonly tags?: readonly string[];
}

/** Servers say more than anybody here reads; all of it is optional. */
export type ServerRecord = Readonly<Record<string, unknown>>;

const NO_MORE_LIVES = new Set<string | number>([3, "max_user_lives_limit_reached"]);
const REFUSED = new Set<string | number>([400, 401, 403]);
const PUBLIC = 1;

export default class PeerTubeTessarine {
  readonly #app: App;
  readonly #sessions: Sessions;
  /** The account's own server, and whose it is. */
  #active: { readonly address: string; readonly host: string } | undefined;

  /** Servers that are known to belong to the network. */
  readonly #known = new Set<string>();

  constructor(app: App) {
    this.#app = app;
    this.#sessions = new Sessions(app);
  }

  /** Forgets the account's server and what it had opened. */
  clear(): void {
    this.#active = undefined;
    this.#sessions.clear();
  }

  /** The account's own server; empty until something was asked. */
  active(): Promise<string> {
    const { address, host = "" } = this.#active ?? {};
    return Promise.resolve(this.#app.user.isItMe(address ?? "") ? host : "");
  }

  // ---------- The account ----------

  /** Fails with "usersMe" when the server lets the account in but gives it no room. */
  async me({ host }: At = {}): Promise<VideoAccount> {
    const server = await this.#server(host);
    const { videoChannels, videoQuotaDaily, videoQuota, username } = await this.#ask(server, "users/me");
    const [channel] = listOf((videoChannels ?? []) as readonly ServerRecord[]);
    const channelId = text(channel?.["id"]);
    const daily = Number(videoQuotaDaily) || 0;
    if (!channelId || daily === 0) throw new CodedError("usersMe");
    const { isNewUser } = await this.#sessions.enter(server);
    return {
      host: server,
      channelId,
      videoQuotaDaily: daily,
      videoQuota: Number(videoQuota) || 0,
      username: text(username),
      isNewUser,
    };
  }

  /** Fails with "dailyquotalimit" when so many bytes are too many for today. */
  async checkQuota(size = 0, at: At = {}): Promise<Quota> {
    const account = await this.me(at);
    const used = await this.#ask(account.host, "users/me/video-quota-used");
    if (used["videoQuotaUsedDaily"] === undefined) throw new CodedError("videoQuotaUsedDaily");
    const [usedDaily, usedAll] = [used["videoQuotaUsedDaily"], used["videoQuotaUsed"]].map((one) => Number(one) || 0);
    const { videoQuotaDaily: daily, videoQuota: total } = account;
    const isUnlimited = size === 0 || total === 0 || daily < 0;
    if (!isUnlimited && size + (usedDaily ?? 0) >= daily) throw new CodedError("dailyquotalimit");
    return {
      ...account,
      videoQuotaUsedDaily: usedDaily ?? 0,
      videoQuotaUsed: usedAll ?? 0,
      quotanow: daily - (usedDaily ?? 0),
    };
  }

  async getQuotaStatus(
    at: At = {},
  ): Promise<Pick<Quota, "videoQuotaDaily" | "videoQuotaUsed"> & { readonly videoQuotaRemainingDaily: number }> {
    const { videoQuotaDaily, videoQuotaUsed, quotanow } = await this.checkQuota(0, at);
    return { videoQuotaDaily, videoQuotaUsed, videoQuotaRemainingDaily: quotanow };
  }

  /**
   * Deletes the account on one server; callers go through all. An account that one doesn't let in has nothing there.
   */
  async removeAccount(id: string, { host }: { readonly host: string }): Promise<ServerRecord> {
    const isLetIn = await this.#enter(host).then(
      () => true,
      (error: unknown) => {
        // 403: the account has too few coins for this server. Any other reason is one to tell people
        if (statusOf(error) !== 403) throw error;
        return false;
      },
    );
    if (!isLetIn) return {};
    return this.#ask(host, `users/${encodeURIComponent(id)}`, { method: "DELETE" });
  }

  // ---------- New videos ----------

  uploader(file: VideoFile, hooks: UploadHooks = {}): Promise<VideoUploader> {
    const { deviceStorage: storage, user } = this.#app;
    const address = user.address.value;
    const server = async (before?: string): Promise<UploadServer> => {
      // Another account may have signed in since the file was chosen
      if (!user.isItMe(address)) throw new CodedError("notauthorized");
      return this.#uploadServer(before || (await this.#server()), address);
    };
    return Promise.resolve(new VideoUploader(file, hooks, { storage, address, server }));
  }

  /** Names of files whose upload was cut off. Each goes on when it is chosen again. */
  unfinished(): Promise<readonly string[]> {
    const { deviceStorage, user } = this.#app;
    return Promise.resolve(unfinishedUploads(deviceStorage, user.address.value));
  }

  /** Has the server fetch a video from elsewhere. Answers its link. */
  async import(targetUrl: string, watch: Pick<Question, "progress" | "signal"> = {}): Promise<string> {
    const { host, channelId } = await this.me();
    const form = { targetUrl, channelId, privacy: PUBLIC };
    // Until it is posted, a video is named by its address. If that is there, only an earlier try's answer was lost
    const [known] = await this.#newest(targetUrl, host).catch(() => []);
    const { uuid, isAudio } = known ?? videoOf(await this.#ask(host, "videos/imports", { form, ...watch }));
    return composeLink(host, text(uuid), isAudio === true);
  }

  /** Makes a live stream. An account that may have no more of them gets the one that it has. */
  async live({ name, image }: Pick<VideoChange, "name" | "image"> = {}): Promise<LiveVideo> {
    const { host, channelId } = await this.me();
    const title = name || `Stream:${new Date().toISOString()}`;
    const form = { privacy: PUBLIC, channelId, name: title, saveReplay: true, ...pictures(image) };
    const created = this.#ask(host, "videos/live", { form }).then(videoOf);
    const video = await created.catch(async (error: unknown): Promise<ServerRecord> => {
      if (!NO_MORE_LIVES.has(codeOf(error))) throw error;
      const [first] = await this.getMyAccountVideos({ isLive: true, filter: "local" }, { host });
      if (!first) throw new CodedError("failedStreamGeneration");
      return { ...first, isAudio: false };
    });
    const uuid = text(video["uuid"]);
    const formattedLink = composeLink(host, uuid, video["isAudio"] === true, true);
    return { id: text(video["id"]), uuid, host, formattedLink };
  }

  async getLiveInfo(id: string, { host }: At): Promise<LiveInfo> {
    const server = await this.#server(host);
    const { rtmpUrl, streamKey } = await this.#ask(server, `videos/live/${encodeURIComponent(id)}`);
    return { uuid: id, rtmpUrl: text(rtmpUrl), streamKey: text(streamKey) };
  }

  // ---------- Videos that are there ----------

  async getMyAccountVideos(
    query: Readonly<Record<string, string | number | boolean>> = {},
    at: At = {},
  ): Promise<readonly ServerRecord[]> {
    const { data } = await this.#ask(await this.#server(at.host), "users/me/videos", { query });
    return Array.isArray(data) ? data.map(record) : [];
  }

  /** Those with that name among the account's newest. */
  async #newest(title: string, host: string): Promise<readonly ServerRecord[]> {
    const videos = await this.getMyAccountVideos({ sort: "-createdAt", count: 20 }, { host });
    return videos.filter(({ name }) => name === title);
  }

  async getDirectVideoInfo(id: string, { host }: At): Promise<ServerRecord> {
    return ask(await this.#server(host), `videos/${encodeURIComponent(id)}`);
  }

  /** Empty when there is none. */
  async getDirectVideoDescription(id: string, { host }: At): Promise<string> {
    const { description } = await ask(await this.#server(host), `videos/${encodeURIComponent(id)}/description`);
    return text(description);
  }

  /** Empty also when there is no video any more, or no answer. */
  getFullDescription(id: string, at: At): Promise<string> {
    return this.getDirectVideoDescription(id, at).catch(() => "");
  }

  /** Views of all the account's videos on that server. */
  async totalViews(at: At = {}): Promise<number> {
    const answer = await this.#ask(await this.#server(at.host), "users/me/video-views");
    return Number(answer["total_views"]) || 0;
  }

  serverStatistics(host: string): Promise<ServerRecord> {
    return ask(host, "server/stats");
  }

  latestVideos(host: string): Promise<ServerRecord> {
    return ask(host, "videos");
  }

  /** Fails with "updateempty" when nothing changes. */
  async update(link: string, { image, name, description, tags }: VideoChange, at: At = {}): Promise<void> {
    const { host, id } = placeOf(link);
    const changes = { ...pictures(image), name, description, tags };
    if (Object.values(changes).every((value) => value === undefined)) throw new CodedError("updateempty");
    const form = { ...changes, id };
    await this.#ask(at.host || host, `videos/${encodeURIComponent(id)}`, { method: "PUT", form });
  }

  async remove(link: string, at: At = {}): Promise<void> {
    const { host, id } = placeOf(link);
    try {
      await this.#ask(at.host || host, `videos/${encodeURIComponent(id)}`, { method: "DELETE" });
    } catch (cause) {
      throw new CodedError("removeerror", { cause });
    }
  }

  // ---------- Servers ----------

  allServers(): Promise<readonly string[]> {
    return allServers(this.#app.api);
  }

  async #server(host?: string): Promise<string> {
    const known = host || (await this.active());
    if (known) return known;
    const { api, platform, user, zsdk } = this.#app;
    const { value: address } = user.address;
    const special = platform.istest() || zsdk.userInfo.getShortForm(address).real;
    const found = await best(api, address, special);
    this.#active = { address, host: found };
    return found;
  }

  /**
   * A signature opens the account on every server of the network, so only they get one: links in posts may name anybody's. Fails with "host"
   * before anything is signed.
   */
  async #enter(host: string, renew = false): Promise<string> {
    if (host !== (await this.active()) && !this.#known.has(host)) {
      const { archivedServers } = this.#app.sdk.videos;
      if (!archivedServers.includes(host) && !(await this.allServers()).includes(host)) throw new CodedError("host");
      this.#known.add(host);
    }
    return `Bearer ${(await this.#sessions.enter(host, renew)).access_token}`;
  }

  /** As the signed-in person. A server may end a session early; then one more try has a new one. */
  async #reach(host: string, path: string, question: Question = {}): Promise<WholeAnswer> {
    const send = async (authorization: string) =>
      reach(host, path, { ...question, headers: { ...question.headers, authorization } });
    const answer = await send(await this.#enter(host));
    if (answer.status < 400 || new ServerRefusal(host, answer).code !== "invalid_token") return answer;
    return send(await this.#enter(host, true));
  }

  async #ask(host: string, path: string, question?: Question): Promise<ServerRecord> {
    return record(contentOf(host, await this.#reach(host, path, question)));
  }

  /** What an upload needs of its server. Server and account stay the same, however long that takes. */
  #uploadServer(host: string, address: string): UploadServer {
    const path = "videos/upload-resumable";
    const asMe = (question: Question): Promise<WholeAnswer> => {
      if (!this.#app.user.isItMe(address)) return Promise.reject(new CodedError("notauthorized"));
      return this.#reach(host, path, question).catch((cause: unknown) => {
        // The server doesn't let the account in any more, however long the upload waits
        if (REFUSED.has(statusOf(cause))) throw new CodedError("tessarineAuth", { cause });
        throw cause;
      });
    };
    return {
      host,
      link: (id, isAudio) => composeLink(host, id, isAudio),
      called: async (title) => (await this.#newest(title, host)).map(({ uuid }) => text(uuid)),
      start: async ({ size, type }, filename, title, signal) => {
        const { channelId } = await this.checkQuota(size, { host });
        const updateAt = new Date().toISOString();
        const answer = await asMe({
          signal,
          headers: { "x-upload-content-length": String(size), "x-upload-content-type": type },
          form: { privacy: PUBLIC, channelId, "scheduleUpdate[updateAt]": updateAt, name: title || filename, filename },
        });
        contentOf(host, { ...answer, text: answer.status < 300 ? "" : answer.text });
        const id = /[?&]upload_id=([^&]+)/.exec(answer.header("location") ?? "")?.[1];
        return id && decodeURIComponent(id);
      },
      proceed: async (chunk, watch) => {
        const { uploadId, data, position, size } = chunk;
        const end = position + data.size - 1;
        if (data.size % 256 !== 0 && end !== size - 1) throw new CodedError("chunk");
        const headers = {
          "content-type": "application/octet-stream",
          "content-range": `bytes ${position}-${end}/${size}`,
        };
        const query = { upload_id: uploadId };
        return progressOf(host, chunk, await asMe({ method: "PUT", query, headers, body: data, ...watch }));
      },
      cancel: async (id) => {
        const answer = await asMe({ method: "DELETE", query: { upload_id: id } });
        if (answer.status !== 404) contentOf(host, { ...answer, text: "" });
      },
    };
  }
}

function progressOf(host: string, { position }: Chunk, answer: WholeAnswer): Progress {
  const { status } = answer;
  if (status === 308) {
    const received = Number(/^bytes=\d+-(\d+)$/.exec(answer.header("range") ?? "")?.[1]) + 1;
    // Some servers don't say how much has arrived; then it is the whole piece
    return { responseType: "resume_upload", received: received > position ? received : undefined };
  }
  if (status === 404) return { responseType: "not_found" };
  const { uuid, isAudio, videoCreated } = videoOf(record(contentOf(host, answer)));
  const created = text(record(videoCreated)["url"]);
  const place = URL.canParse(created) ? new URL(created).host : host;
  return { responseType: "upload_end", videoLink: composeLink(place, text(uuid), isAudio === true) };
}

/** Asks a server without signing in there. */
async function ask(host: string, path: string): Promise<ServerRecord> {
  return record(contentOf(host, await reach(host, path)));
}

function videoOf({ video }: ServerRecord): ServerRecord {
  const found = record(video);
  if (!text(found["uuid"])) throw new CodedError("uploaderror");
  return found;
}

function placeOf(link: string): { readonly host: string; readonly id: string } {
  const place = parselink(link);
  if (!place.host || !place.id) throw new CodedError("link");
  return place;
}

function pictures(image: Blob | undefined): Readonly<Record<string, FormValue>> {
  return image ? { thumbnailfile: image, previewfile: image } : {};
}

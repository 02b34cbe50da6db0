/** The search of the bar: people while somebody types, earlier searches before that, and the way to all posts that match. */
import { collectParameters } from "../../base/parameters";
import { waitPromise } from "../../base/wait";
import { commonuserpoints } from "../../cards/closeness";
import { authorHref, face, nameOf } from "../../cards/person";
import type { Application } from "../../frame/application";
import { splitHref } from "../../frame/href";
import type { Translate } from "../../localization/texts";
import { rifticker } from "../../page/ticker";
import type { pUserInfo } from "../../payloads/shown-profile";
import type { ShortForm } from "../../records/profiles";
import { element, html, icon, nothing, type Content, type Template } from "../../ui/html";
import { marked } from "../../ui/marked";
import { showInstead } from "../../ui/pictures";
import type { Search, SearchOptions } from "../../ui/search-box";
import type { ActivityEntry } from "./activity";

const PEOPLE = 7;
/** So many people who are known here are offered before the network has answered. */
const KNOWN = 3;
/** Earlier searches of one kind. */
const REMEMBERED = 6;
/** Milliseconds to wait for mini-apps, whose code is loaded when they are first asked for. Then they are left out. */
const PATIENCE = 500;
const SEPARATORS = /[,.!?;:()\s]+/;

export function siteSearch(app: Application, e: Translate): SearchOptions {
  const { map, nav, sdk, zsdk } = app;
  const open = (href: string) => void nav.api.load({ href, history: true }).catch(() => {});

  const personFound = (form: ShortForm, followers: number, words = "") =>
    row(authorHref(form), face(form), marked(nameOf(form), words), followers > 0 ? e("followersCount", followers) : "");

  /** Mini-apps that want to be found, unless their code takes too long to load. */
  const appsCalled = async (words: string): Promise<Content> => {
    if (app.television) return nothing;
    const host = await Promise.race([app.apps.host().catch(() => undefined), waitPromise(PATIENCE)]);
    const found = host?.get.forsearch().filter(({ name }) => name.toLowerCase().includes(words.toLowerCase())) ?? [];
    const sign = (address: string) =>
      html`<img src="${address}" alt="" @error=${showInstead(() => element(icon("puzzle-piece")))} />`;
    return found.length === 0
      ? nothing
      : group(
          e("miniapps"),
          found.map(({ icon: address, name, url }) => row(url, sign(address), marked(name, words), "")),
        );
  };

  const earlier = ({ type, data }: ActivityEntry): Template => {
    if (type === "user") {
      const { address, name, image } = data;
      const form = zsdk.userInfo.getShortForm(address);
      // The remembered name is shown, but the link goes by address: the name may be somebody else's by now
      const remembered = { name, image, letter: Array.from(name)[0]?.toUpperCase() ?? "", awaited: false };
      return personFound(form.name ? form : { ...form, ...remembered }, data.subscribers_count);
    }
    const isTags = type === "tags";
    const sign = icon(isTags ? "hash" : "clock-counter-clockwise");
    return row(hrefOf(data.value), sign, html`<bdi>${data.value}</bdi>`, e(isTags ? "searchbytags" : "searchbytext"));
  };

  const offers = (words: string, found: readonly pUserInfo[]): Content => {
    const people = found.map(({ address, subscribers_count }) =>
      personFound(zsdk.userInfo.getShortForm(address), subscribers_count, words),
    );
    const tags = tagsOf(words);
    const page = Object.values(map).find(({ insearch, href }) => insearch && href === words);
    return [
      group("", [
        page ? row(words, icon("arrow-right"), words, e("gotopage")) : nothing,
        words.includes("#")
          ? nothing
          : row(textHref(words), icon("magnifying-glass"), strong(words), e("searchbytext")),
        tags.length > 0
          ? row(tagsHref(tags), icon("hash"), strong(tags.map((tag) => `#${tag}`).join(" ")), e("searchbytags"))
          : nothing,
      ]),
      people.length > 0 ? group(e("users"), people) : nothing,
    ];
  };

  /**
   * People who are known here and have a name, or a part of it, that begins so. The closest to the reader come first.
   */
  const known = (words: string): readonly pUserInfo[] => {
    const wanted = ` ${words.toLowerCase()}`;
    const points = commonuserpoints({ sdk, zsdk }, zsdk.userInfo.getmy());
    return zsdk.userInfo
      .filterlocal(({ name, deleted }) => !deleted && ` ${name.toLowerCase()}`.includes(wanted))
      .map((profile) => ({ profile, value: points(profile.address) }))
      .toSorted((one, other) => other.value - one.value)
      .slice(0, KNOWN)
      .map(({ profile }) => profile);
  };

  return {
    // A getter, as the field may be there before the texts of its language are
    get label() {
      return e("e13139");
    },
    find: async (words, search) => {
      // So far there is only a "#"
      if (words.includes("#") && tagsOf(words).length === 0) return undefined;
      const first = known(words);
      search.offer(list(search, offers(words, first)));
      const asked = appsCalled(words);
      const { data } = await sdk.search.get(words, "users", { count: PEOPLE, block: 0, cached: true });
      for (const { name, address } of data) if (name) sdk.users.nameaddressstorage.set(name.toLowerCase(), address);
      // People who are already listed stay in their place
      const others = data.filter(({ address }) => first.every((one) => one.address !== address));
      return list(search, [offers(words, [...first, ...others]), await asked]);
    },
    recent: async (search) => {
      const apps = await appsCalled("");
      const entries = latest(sdk.activity.read());
      const before = entries.length > 0 ? group(e("searchRecent"), entries.map(earlier)) : nothing;
      return apps === nothing && before === nothing ? undefined : list(search, [apps, before]);
    },
    search: (words, { done }) => {
      leave(done);
      const own = nav.ownLinks.thislink(words) ? nav.thisSiteLink(words) : undefined;
      if (own === undefined) return open(hrefOf(words));
      open(own);
      void goOnInChat(app, own);
    },
  };
}

/** Takes the focus out of the field: people look at what was found now, so keys have to scroll there and not type. */
function leave(done: () => void): void {
  done();
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

/** Posts that have these tags, or hold these words. */
export function hrefOf(words: string): string {
  return words.includes("#") ? tagsHref(tagsOf(words)) : textHref(words);
}

function textHref(words: string): string {
  return `index${collectParameters({ ss: words })}`;
}

function tagsHref(tags: readonly string[]): string {
  return `index${collectParameters({ sst: tags.join(" ") })}`;
}

function tagsOf(words: string): readonly string[] {
  return [...new Set(words.replaceAll("#", "").split(SEPARATORS).filter(Boolean))];
}

/** Earlier searches and people, the newest first and each once. Of each kind there are at most `REMEMBERED`. */
export function latest(activities: Readonly<Record<string, readonly ActivityEntry[]>>): readonly ActivityEntry[] {
  const counts = new Map<string, number>();
  const taken = Object.values(activities)
    .flat()
    .filter(({ type }) => {
      const count = (counts.get(type) ?? 0) + 1;
      counts.set(type, count);
      return count <= REMEMBERED;
    });
  const seen = new Set<string>();
  return taken
    .filter(({ type, index }) => !seen.has(`${type} ${index}`) && seen.add(`${type} ${index}`))
    .toSorted((one, other) => other.date - one.date);
}

/** A link that invites to a chat opens it over the page. */
async function goOnInChat({ platform, user }: Application, href: string): Promise<void> {
  if (!(await user.isState())) return;
  const { connect, publicroom, ps } = splitHref(href).parameters;
  const chat = platform.matrixchat;
  chat.connectWith = connect;
  chat.joinRoom = publicroom;
  if (!ps && !publicroom && !connect) chat.backtoapp();
  await chat.connect();
}

// ---------- What is found ----------

/** Ends the search when one of its links is followed. That waits for the next frame, so that the link opens first. */
function list(search: Search, content: Content): Template {
  const follow = ({ target }: Event) => {
    if (target instanceof Element && target.closest("a")) rifticker.add(() => leave(search.done));
  };
  return html`<div class="found" @click=${follow}>${content}</div>`;
}

function group(title: string, rows: readonly Content[]): Template {
  return html`<section class="found-group">
    ${title ? html`<h3>${title}</h3>` : nothing}
    <div class="list">${rows}</div>
  </section>`;
}

function row(href: string, sign: Content, name: Content, note: string): Template {
  return html`<a class="list-row" href="${href}">
    <span class="avatar">${sign}</span>
    <span class="person-text">
      <span class="person-name"><span>${name}</span></span
      ><span class="person-note">${note}</span>
    </span>
  </a>`;
}

const strong = (words: string) => html`<b><bdi>${words}</bdi></b>`;

/** What the store's search offers while somebody types: apps, fields to search alone, and tags of what was found. */
import type { ListedApp } from "../../apps/host-contract";
import { joinHref } from "../../frame/href";
import type { LabelKey, Translate } from "../../localization/texts";
import { rifticker } from "../../page/ticker";
import { appIcon } from "../../ui/app-icon";
import { html, nothing, type Content, type Template } from "../../ui/html";
import { marked } from "../../ui/marked";
import type { Search } from "../../ui/search-box";

const APPS = 7;
const TAGS = 10;

/** Fields that the host can search alone, as it understands them before a ":". */
const FIELDS: readonly (readonly [field: string, label: LabelKey])[] = [
  ["name", "miniApp_nameLabel"],
  ["description", "description"],
  ["tags", "miniApp_tagsLabel"],
  ["scope", "miniApp_scopeLabel"],
  ["address", "miniApp_authorLabel"],
];

export function offers(e: Translate, words: string, found: readonly ListedApp[], { close }: Search): Template {
  const tags = [...new Set(found.flatMap((app) => app.tags))].slice(0, TAGS);
  // The search closes only after the link has opened
  const follow = ({ target }: Event) => {
    if (target instanceof Element && target.closest("a")) rifticker.add(close);
  };
  return html`<div class="found" @click=${follow}>
    <h2 class="visually-hidden">${e("searchbyapplications")}</h2>
    ${
      found.length > 0
        ? group(e("miniapps"), html`<div class="list">${found.slice(0, APPS).map((app) => row(app, words))}</div>`)
        : nothing
    }
    ${
      words.includes(":")
        ? nothing
        : group(
            e("appsSearchIn"),
            chips(
              FIELDS.map(
                ([field, label]) =>
                  html`<a class="tag" href="${searchHref(`${field}:${words}`)}" handler>${e(label)}</a>`,
              ),
            ),
          )
    }
    ${
      tags.length > 0
        ? group(
            e("miniApp_tagsLabel"),
            chips(
              tags.map(
                (tag) => html`<a class="tag" href="${searchHref(`tags:${tag}`)}" handler><bdi>#${tag}</bdi></a>`,
              ),
            ),
          )
        : nothing
    }
  </div>`;
}

/** The store with an answer for these words. */
export function searchHref(search: string): string {
  return joinHref("home", { search });
}

function row({ id, icon, name, description }: ListedApp, words: string): Template {
  return html`<a class="list-row" href="${joinHref("application", { id })}"
    >${appIcon(icon, "avatar")}<span class="person-text"
      ><span class="person-name"><span dir="auto">${marked(name, words)}</span></span
      ><span class="person-note" dir="auto">${marked(description, words)}</span></span
    ></a
  >`;
}

function group(title: string, content: Content): Template {
  return html`<section class="found-group">
    <h3>${title}</h3>
    ${content}
  </section>`;
}

function chips(content: Content): Template {
  return html`<p class="row" style="--gap: var(--space-2)">${content}</p>`;
}

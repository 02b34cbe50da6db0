/** An account on one card: wherever another screen, a mini-app or another site shows somebody. */
import { authorHref, face, markUser, nameOf } from "../../cards/person";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { UserStateRecord } from "../../net/wire/records";
import type { pUserInfo } from "../../payloads/shown-profile";
import { Circles } from "../../ui/circles";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import type { IconName } from "../../ui/icon-names";
import { findAndReplaceLink } from "../../ui/linked-text";
import { pictureAddress } from "../../ui/pictures";
import type { WindowDescriptor } from "../../ui/widgets";
import { markup } from "../../base/safe-html";
import type { ChannelOptions } from "./options";
import "./index.css";

interface Data {
  readonly options: ChannelOptions;
  readonly profile: pUserInfo | undefined;
  readonly account: UserStateRecord | undefined;
  readonly cover: string;
  /** Asks once more; only there if nobody could be asked. */
  readonly again?: () => void;
}

const CIRCLES = {
  quantity: 15,
  radius: { min: 2, max: 400 },
  zIndex: { min: 0, max: 20 },
  hue: { min: 0, max: 180 },
  saturation: { min: 50, max: 100 },
  light: { min: 25, max: 75 },
  alpha: { min: 0.2, max: 0.8 },
} as const;

export default nModule("channel", { create: (screen) => new AccountCard(screen), index });

class AccountCard {
  readonly #screen: Screen<"channel">;
  #data: Data = { options: {}, profile: undefined, account: undefined, cover: "" };
  #show = () => {};

  constructor(screen: Screen<"channel">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { profile } = this.#data;
    const label = profile?.name || this.#screen.e("user");
    return { class: "normalizedmobile channelwnd", label, noButtons: true };
  }

  async getdata({ essenseData: options, parameters, hear }: OpeningOf<"channel">): Promise<Data> {
    const { platform, sdk, zsdk } = this.#screen;
    hear(platform.api.changed, (changed) => changed === this.#data.profile?.address && this.#show());
    let failure: unknown;
    const fail = (error: unknown) => void (failure = error);
    const { id, name } = options;
    const named = name === undefined ? parameters["addressid"] : await sdk.users.addressByName(name).catch(fail);
    const address = id ?? named ?? "";
    const [states] = await Promise.all([
      sdk.ustate.get(address).catch(() => undefined),
      sdk.users.get(address, true).catch(fail),
    ]);
    const again = () => void this.#screen.restart();
    this.#data = {
      options,
      profile: zsdk.userInfo.get(address),
      account: states?.get(address),
      cover: "",
      ...(failure !== undefined && { again }),
    };
    return this.#data;
  }

  init({ el, draw }: Started<"channel", Data>): void {
    const { sdk, zsdk } = this.#screen;
    const address = this.#data.profile?.address;
    if (!address) return;
    Circles({ ...CIRCLES, target: el.querySelector<HTMLElement>(".channel-circles") });
    const show = (news: Partial<Data> = {}) => {
      this.#data = { ...this.#data, profile: zsdk.userInfo.get(address), ...news };
      draw(this.#data);
    };
    this.#show = show;
    void sdk.users
      .getCover(address)
      .then((cover) => cover && show({ cover: pictureAddress(cover) }))
      .catch(() => {});
  }
}

function index(data: TemplateData<Data, "channel">): Template {
  const { again, app, e, options, profile, account, cover, state, zsdk } = data;
  if (!profile && again) return notReached(e, again);
  if (!profile)
    return html`<div class="empty">
      ${icon("user")}
      <p>${e("zeron")}</p>
    </div>`;
  const { address, about, image } = profile;
  const figure = (sign: IconName, label: string, count: number) =>
    html`<div>
      <dt>${icon(sign, "small")}${label}</dt>
      <dd>${count.toLocaleString(app.localization.tag)}</dd>
    </div>`;
  const form = zsdk.userInfo.getShortForm(address);
  const { api } = app.platform;
  const { blocked, follows } = api.bond(address);
  const isBlocked = blocked && !form.itisme && !options.jury;
  const mark = form.deleted ? "deleted" : isBlocked ? "blocked" : "";
  const canBlock = state === 1 && !options.jury && !options.recommended && !form.itisme && !form.deleted;
  const wall = cover ? html`<img class="channel-cover" src="${cover}" alt="" />` : nothing;
  const words = about
    ? html`<p class="channel-about" dir="auto">${findAndReplaceLink(markup`${about}`, app.nav.ownLinks, true)}</p>`
    : html`<p class="note">${e("joinedOn", dayOf(profile.regdate, app.localization.tag))}</p>`;
  return html`
    <article class="channel ${mark}" aria-label="${nameOf(form)}">
      <div class="channel-wall">
        <div class="channel-circles"></div>
        ${wall}
      </div>
      <div class="channel-body">
        <span class="avatar avatar-large">${image || form.letter ? face(form) : icon("user")}</span>
        <h2>${nameOf(form)} ${markUser(form, { app, e })}</h2>
        ${form.deleted ? html`<p class="label">${e(form.deleted === "temp" ? "deletedAccount_temp" : "deletedAccount_true")}</p>` : nothing}
        ${buttons()}
        <dl class="channel-figures">
          ${figure("star", e("reputation"), account?.reputation ?? 0)}
          ${figure("article", e("posts"), profile.postcnt || 0)}
          ${figure("users", e("followers2"), profile.subscribers_count || 0)}
          ${figure("user-plus", e("following2"), profile.subscribes_count || 0)}
        </dl>
        ${words}
        ${
          canBlock
            ? html`<button
                class="button button-plain"
                @click=${() => (blocked ? api.unblock(address) : api.block(address))}
              >
                ${icon("prohibit")}${e(blocked ? "unblock" : "block")}
              </button>`
            : nothing
        }
      </div>
    </article>
  `;

  function buttons(): Content {
    const { customaction, followbutton, openprofilebutton } = options;
    const chosen = followbutton?.follows ?? follows;
    const shown = [
      openprofilebutton
        ? html`<a class="button button-strong" href="${authorHref(form)}">${e("gotoProfile2")}</a>`
        : nothing,
      customaction
        ? html`<button class="button" @click=${() => profile && customaction.action(profile)}>
            ${e(customaction.label)}
          </button>`
        : nothing,
      followbutton
        ? html`<button
            class="button button-strong ${chosen ? "unsubscribeButton" : "subscribeButton"}"
            @click=${() => followbutton.change(!chosen)}
          >
            ${e(chosen ? "unfollow" : "follow")}
          </button>`
        : nothing,
    ];
    return shown.some((button) => button !== nothing) ? html`<div class="row channel-buttons">${shown}</div>` : nothing;
  }
}

function dayOf(date: Date, language: string): string {
  return date.toLocaleDateString(language, { year: "numeric", month: "long", day: "numeric" });
}

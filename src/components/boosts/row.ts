/** One boost: when, which way, how much, who, and the post that it has lifted. */
import { nameOf } from "../../cards/person";
import { openPost } from "../../cards/post-opening";
import { postHref } from "../../cards/post-body";
import { siteOf } from "../../frame/links";
import type { Screen } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import type { BoostRecord } from "../../net/wire/records";
import { copycleartext } from "../../page/clipboard";
import { html, icon, type Content, type Template } from "../../ui/html";

export const COLUMNS = [
  "boosts_date",
  "boosts_direction",
  "boosts_amount",
  "boosts_booster",
  "boosts_contentauthor",
  "boosts_transaction",
  "boosts_content",
] as const satisfies readonly LabelKey[];

const NONE = "---";
const LONGEST = 18;
const END = 8;

export function boostRow(boost: BoostRecord, screen: Screen<"boosts">): Template {
  const { boostAddress, boostAmount, contentAddress, contentTxid, direction, time, txid } = boost;
  const { e, platform } = screen;
  const isSent = direction === "sent";
  return html`
    <div class="boost-row" role="row">
      <div role="cell" class="note">${time ? dateOf(time) : NONE}</div>
      <div role="cell">
        <span class="label ${isSent ? "label-accent" : "label-good"}"
          >${icon("lightning-fill")}${e(isSent ? "boosts_sent_badge" : "boosts_received_badge")}</span
        >
      </div>
      <div role="cell" class="amount">${platform.mp.coin(boostAmount || 0)} ZELT</div>
      <div role="cell">${labelled("boosts_booster", person(boostAddress, isSent, screen), screen)}</div>
      <div role="cell">${labelled("boosts_contentauthor", person(contentAddress, !isSent, screen), screen)}</div>
      <div role="cell">${txid ? transaction(txid, screen) : NONE}</div>
      <div role="cell">${contentTxid ? post(contentTxid, screen) : NONE}</div>
    </div>
  `;
}

/** The time in UTC, wherever the reader is: "2026-03-22, 14:08". */
function dateOf(time: number): string {
  return new Date(time * 1000).toISOString().slice(0, 16).replace("T", ", ");
}

export function shortForm(text: string): string {
  return text.length > LONGEST ? `${text.slice(0, END)}...${text.slice(-END)}` : text;
}

/** A cell with its own label, since narrow tables have no heads above the cells. */
function labelled(label: LabelKey, content: Content, { e }: Screen<"boosts">): Template {
  return html`<span class="note boost-label">${e(label)}</span> ${content}`;
}

/** A person's name. The account that the list is about needs no link. */
function person(address: string, isOwn: boolean, { platform, zsdk }: Screen<"boosts">): Content {
  if (!address) return NONE;
  const form = zsdk.userInfo.getShortForm(address);
  const name = html`<bdi>${form.name ? nameOf(form) : shortForm(address)}</bdi>`;
  return isOwn
    ? html`<span title="${address}">${name}</span>`
    : html`<a class="boost-link" href="${platform.api.authorlink(address)}">${name}</a>`;
}

function transaction(txid: string, { e, nav, widgets }: Screen<"boosts">): Template {
  const open = () =>
    void nav.api.load({ id: "transactionview", inWnd: true, essenseData: { txid, share: true } }).catch(() => {});
  const copy = async () => {
    if (await copycleartext(txid)) widgets.sitemessage(e("boosts_txcopied"));
  };
  return html`
    <button class="text-button code" title="${txid}" @click=${open}>${shortForm(txid)}</button>
    ${copyButton(e("dcopyToClipboard"), () => void copy())}
  `;
}

function post(txid: string, { app, e, nav, widgets }: Screen<"boosts">): Template {
  const href = postHref({ txid });
  const open = (event: MouseEvent) => {
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    void openPost(nav, href);
  };
  const copy = async () => {
    if (await copycleartext(`${siteOf(app.options)}/${href}`)) widgets.sitemessage(e("urlsuccesscopied"));
  };
  return html`
    <a class="boost-link" href="${href}" @click=${open}>${e("boosts_show")}</a>
    ${copyButton(e("copylink"), () => void copy())}
  `;
}

function copyButton(words: string, copy: () => void): Template {
  return html`<button class="icon-button" aria-label="${words}" title="${words}" @click=${copy}>
    ${icon("copy", "small")}
  </button>`;
}

/**
 * The buttons with which somebody follows, gets notices of new posts, or takes back a block: the same ones wherever people are shown.
 * Whoever draws them hears of changes in `platform.api.changed`, and draws them again.
 */
import type { Translate } from "../localization/texts";
import type { ShortForm } from "../records/profiles";
import { html, icon, nothing, type Template } from "../ui/html";
import { isWorking, working } from "../ui/working";
import { nameOf } from "./person";
import "./relation.css";

/** How the reader stands to somebody, with what they have just pressed. */
export interface Bond {
  readonly follows: boolean;
  /** A notice comes with each new post. */
  readonly notices: boolean;
  readonly blocked: boolean;
}

/** What presses do. Each leads visitors to sign in first, asks where something ends, and tells of a refusal by itself. */
export interface RelationControls {
  bond(address: string): Bond;
  /** Settles when questions and menus can open at once. */
  prepare(): Promise<void>;
  /** `anchor`: where the choice opens, with notices or without. */
  follow(address: string, anchor?: Element): void;
  unfollow(address: string): void;
  /** `asks`: a question comes before they end. */
  setNotices(address: string, wanted: boolean, asks?: boolean): void;
  block(address: string): void;
  unblock(address: string): void;
}

export interface RelationHost {
  readonly e: Translate;
  readonly people: RelationControls;
  /** Before notices end there is a question, for places where the bell is pressed by mistake. */
  readonly asksBeforeSilence?: boolean;
}

/** Nothing for oneself, and no way to follow an account that has been deleted. */
export function relationButtons(form: ShortForm, host: RelationHost): Template | typeof nothing {
  const { address, itisme, deleted } = form;
  const { e, people, asksBeforeSilence } = host;
  if (itisme) return nothing;
  const { follows, notices, blocked } = people.bond(address);
  if (deleted && !follows && !blocked) return nothing;
  // People who see these buttons may press one next
  people.prepare().catch(() => {});
  const name = nameOf(form);
  const words = blocked ? e("unblock") : follows ? e("youarefollowing") : e("follow");
  const press = ({ currentTarget }: Event) => {
    const button = currentTarget as Element;
    if (isWorking(button)) return;
    // The button is seen waiting only right after the page was loaded. If this fails, the press below tells the person
    working(button, people.prepare()).catch(() => {});
    if (blocked) people.unblock(address);
    else if (follows) people.unfollow(address);
    else people.follow(address, button);
  };
  const bell = html`
    <button
      class="icon-button"
      aria-pressed="${notices}"
      aria-label="${e("noticesOfPosts", name)}"
      @click=${() => people.setNotices(address, !notices, asksBeforeSilence)}
    >
      ${icon(notices ? "bell-fill" : "bell-slash")}
    </button>
  `;
  // One and the same button in all states, so that the keyboard doesn't lose its place
  return html`
    <span class="relation">
      ${follows && !blocked ? bell : nothing}
      <button class="button button-small" aria-label="${e("labelled", { label: words, value: name })}" @click=${press}>
        ${words}
      </button>
    </span>
  `;
}

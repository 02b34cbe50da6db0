/**
 * How new posts, articles and collections get to the chain: each draft once, however often and in however many tabs it
 * is sent.
 */
import { CodedError, codeOf, type ErrorCode } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import type { Collection } from "../../payloads/collection";
import { Share } from "../../payloads/share";
import type { Action } from "../../queue/action";
import type { Remains } from "../../queue/orders";
import { isPassing } from "../../queue/refusals";
import type { Order, Outcome } from "../money/orders.service";

type App = Pick<Application, "Actions" | "sdk">;

interface Publication {
  readonly outcome: Outcome;
  readonly act: Action | null;
}

/** Begins the ids under which the queue knows articles. */
export const ARTICLE = "article-";
/** Milliseconds for the first attempt to send what the queue has noted. Nodes may take minutes to answer. */
const PATIENCE = 20_000;
/** Codes with which nodes refuse ratings, and nothing else. */
const OF_RATINGS: readonly ErrorCode[] = [3, 4, 5, 31, 38, 40, 60];
/** Drafts whose writers know that an earlier version of theirs is published. */
const warned = new Set<string>();

/** Fails with the code of what is wrong. Then nothing is on its way, and the draft has to stay. */
export async function publish(app: App, order: Order): Promise<Publication> {
  const { Actions, sdk } = app;
  let { id } = order;
  let before = await sdk.orders.find(id);
  while (isForgotten(app, before)) before = await sdk.orders.find((id += "+"));
  await takeBackEarlier(app, id);
  const outcome = await sentOrNoted(sdk.orders.pay({ ...order, id }), async () => {
    const noted = await sdk.orders.find(id);
    return noted && !isGivenUp(app, noted) ? noted : undefined;
  });
  if (outcome.status === "refused") throw refusalOf(outcome.code);
  if (isGivenUp(app, outcome)) throw new CodedError("earlierUnclear");
  const act = Actions.getActionById(outcome.actionId);
  if (outcome.status === "sent" && (before?.status === "refused" || outcome.isLate))
    await bringUpToDate(app, order, outcome.txid, act);
  return { outcome, act };
}

/**
 * A refused post has arrived after all, as it was then. Its order is made of its words alone. So what its writer has
 * changed since beside them, such as tags, follows as a change of the post.
 */
async function bringUpToDate(app: App, { payload, author }: Order, txid: string, act: Action | null): Promise<void> {
  const writer = author ?? app.Actions.getCurrentAccount()?.address;
  if (!(payload instanceof Share) || !writer) return;
  if (act?.object instanceof Share && act.object.shash() === payload.shash()) return;
  const change = new Share(payload.language.v);
  change.import(payload.export(true));
  change.aliasid = txid;
  await publishChange(app, change, writer);
}

/** The same for the change of something published. Answers the act's id. */
export function publishChange(
  { Actions }: Pick<App, "Actions">,
  change: Share | Collection,
  author: string,
): Promise<string> {
  const mark = makeid();
  const isIt = ({ settings, status }: Action) => settings.mark === mark && status !== "rejected";
  return sentOrNoted(
    Actions.addActionAndSendIfCan(change, undefined, author, { mark }).then(
      ({ id }) => id,
      (error: unknown) => Promise.reject(refusalOf(codeOf(error))),
    ),
    () => Actions.getAccounts().get(author)?.getActions(change.type, isIt)[0]?.id,
  );
}

/** "You have already rated this" would explain nothing to whoever publishes something. */
function refusalOf(code: ErrorCode): CodedError {
  return new CodedError(OF_RATINGS.includes(code) ? "actions_rejected" : code);
}

/**
 * Settles with the first attempt to send. If that takes long, it is enough that the queue has noted the act: it
 * outlives the page, and comes back if it is refused. Without such a note nothing is on its way, so this waits on.
 */
async function sentOrNoted<Answer>(
  sending: Promise<Answer>,
  findNoted: () => Answer | undefined | Promise<Answer | undefined>,
): Promise<Answer> {
  let answer: Answer | undefined;
  while (answer === undefined) answer = (await Promise.race([sending, waitPromise(PATIENCE)])) ?? (await findNoted());
  return answer;
}

/**
 * Whether the queue has given a post up without knowing its end: nodes had lost it, and its time was over before all
 * could be asked. Its words have come back. Whoever waited for news of it could never publish them.
 */
function isForgotten({ Actions }: App, outcome: Outcome | undefined): boolean {
  return outcome?.status === "unclear" && outcome.actionId !== "" && !Actions.getActionById(outcome.actionId);
}

/** Whether an order was refused. Nobody may know yet whether it has arrived, but it isn't on its way any more. */
export function isGivenUp({ Actions }: Pick<App, "Actions">, { status, actionId = "" }: Outcome): boolean {
  const act = Actions.getActionById(actionId);
  return status === "refused" || (status === "unclear" && (!act || isOver(act)));
}

/** The same for an act that is no order: if it was refused, answers what the queue still knows of it. */
export function findRefused({ Actions }: Pick<App, "Actions">, actionId: string): Action | Remains | undefined {
  const acts = [...Actions.getAccounts().values()].flatMap((account) =>
    account.getWithRemains((id) => id === actionId),
  );
  return acts.find(isOver);
}

/** The queue tries again by itself after some refusals. */
function isOver({ rejected, completed }: Pick<Action, "rejected" | "completed">): boolean {
  return rejected !== null && !completed && !isPassing(rejected);
}

/**
 * Somebody has sent a draft and written on, while nobody could say what became of the first version. That one must not
 * go out beside the new one: it is taken back, or the new one has to wait until it is known. Whoever wants both sends
 * the new one again.
 */
async function takeBackEarlier(app: App, id: string): Promise<void> {
  const { orders } = app.sdk;
  // Orders of the same draft differ only at the end, in the fingerprint of the words
  const draft = id.slice(0, id.lastIndexOf("-") + 1);
  const findOthers = async () =>
    [...(await orders.findAll(draft))].filter(([order, outcome]) => order !== id && !isForgotten(app, outcome));
  for (const [order, outcome] of await findOthers())
    if (isUndecided(outcome)) await orders.cancel(order).catch(() => {});
  const outcomes = (await findOthers()).map(([, outcome]) => outcome);
  if (outcomes.some(isUndecided)) throw new CodedError("earlierUnclear");
  if (!outcomes.some(isOnItsWay) || warned.has(draft)) return;
  warned.add(draft);
  throw new CodedError("earlierPublished");
}

/** The page closed while it was being sent, or another tab sends it: nobody can say yet what becomes of it. */
export function isUndecided(outcome: Outcome | undefined): boolean {
  return outcome !== undefined && outcome.status !== "refused" && !isOnItsWay(outcome);
}

/** What is on its way is no draft any more. The first attempt may still end with a refusal. */
export function isOnItsWay(outcome: Outcome | undefined): boolean {
  return outcome?.status === "sent" || (outcome?.status === "waiting" && outcome.code !== undefined);
}

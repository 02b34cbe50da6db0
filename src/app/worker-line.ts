/** What joins the page with the worker that asks for it. Only the desktop's and the phone's shell load this. */
import { Broadcaster } from "../net/broadcaster";
import { FetchRetranslator } from "../net/fetch-retranslator";
import type { CorvellaApplication } from "./application";

export function joinWorker({ sdk, shell, scope }: CorvellaApplication): void {
  sdk.broadcaster.init(new Broadcaster("ServiceWorker"));
  if (shell.channels) scope.own(FetchRetranslator.init("ExtendedFetch", shell.channels));
}

/** Hands pictures to the worker that draws them. One worker serves all: each that starts or ends costs the page some frames. */
import { CodedError } from "../base/coded-error";
import type { Made, Order } from "./picture-worker";

interface Running {
  readonly worker: Worker;
  readonly orders: Map<number, (answer: Made) => void>;
}

/** Milliseconds without work after which it gives its memory back. */
const IDLE = 5000;
let running: Running | undefined;
let ending: ReturnType<typeof setTimeout> | undefined;
let ids = 0;

/** Fails with "picture" for what can't be read or drawn. */
export async function inWorker<Result>(order: Order, transfer: Transferable[] = []): Promise<Result> {
  clearTimeout(ending);
  const { worker, orders } = (running ??= start());
  const id = ++ids;
  const answer = await new Promise<Made>((resolve) => {
    orders.set(id, resolve);
    worker.postMessage({ id, order }, transfer);
  });
  orders.delete(id);
  if (orders.size === 0) ending = setTimeout(() => end(worker), IDLE);
  if ("code" in answer) throw new CodedError(answer.code);
  return answer.made as Result;
}

function start(): Running {
  const worker = new Worker(new URL("./picture-worker.ts", import.meta.url), { type: "module" });
  const orders: Running["orders"] = new Map();
  worker.addEventListener("message", ({ data }: MessageEvent<Made & { readonly id: number }>) =>
    orders.get(data.id)?.(data),
  );
  worker.addEventListener("error", () => {
    end(worker);
    for (const answer of orders.values()) answer({ code: "picture" });
  });
  return { worker, orders };
}

function end(worker: Worker): void {
  worker.terminate();
  if (running?.worker === worker) running = undefined;
}

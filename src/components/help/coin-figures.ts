/** What the block explorer says about the coin. */
import { CodedError } from "../../base/coded-error";
import type { Scope } from "../../base/scope";

export interface CoinFigures {
  readonly now: number | undefined;
  readonly atMillion: number | undefined;
  readonly richest: readonly { readonly address: string; readonly balance: number }[];
}

/** Milliseconds that the explorer has for its answers. */
const PATIENCE = 30_000;
const PATHS = ["blockhash/12000.json", "emission", "emission/1000000.json", "topaddresses/10.json"] as const;

/** Fails unless all of it comes. */
export async function coinFigures(base: string, within: Scope): Promise<CoinFigures> {
  const asking = within.child();
  asking.timeout(() => asking.close(), PATIENCE);
  const [, now, atMillion, richest] = await Promise.all(
    PATHS.map(async (path): Promise<unknown> => {
      const answer = await fetch(base + path, { signal: asking.signal });
      if (!answer.ok) throw new CodedError(answer.status);
      return JSON.parse(await answer.text());
    }),
  );
  return { now: emissionOf(now), atMillion: emissionOf(atMillion), richest: addressesOf(richest) };
}

/** The explorer answers either the figure alone or a record that has it. */
function emissionOf(answer: unknown): number | undefined {
  const figure = Number((answer as { readonly emission?: unknown } | null)?.emission ?? answer);
  return Number.isFinite(figure) && figure > 0 ? figure : undefined;
}

function addressesOf(answer: unknown): CoinFigures["richest"] {
  if (!Array.isArray(answer)) return [];
  return (answer as readonly unknown[]).slice(0, 10).flatMap((one) => {
    const { address, balance } = (one ?? {}) as { readonly address?: unknown; readonly balance?: unknown };
    const coins = Number(balance);
    return typeof address === "string" && Number.isFinite(coins) ? { address, balance: coins } : [];
  });
}

/** Puts chain, records and people together: the world that the local network serves. */
import { LocalChain } from "./chain/chain";
import type { Clock, World } from "./contract";
import { writeHistory } from "./people/history";
import { NetworkRecords } from "./records/records";

export interface WorldOptions {
  /** The same seed makes the same people, who have said the same. */
  readonly seed?: string;
  readonly clock?: Clock;
  /** Address of the folder of pictures, with a slash at its end. */
  readonly pictures?: string;
}

const COIN = 100_000_000;
const SECONDS_OF_BLOCK = 60;
/** Coins come in pieces, since the change of an act rests for some blocks. People with a phrase are there to be played. */
const PIECES = { played: 20, others: 2 };
const PIECE = 10 * COIN;

export function startWorld({
  seed = "corvella",
  clock = () => Math.floor(Date.now() / 1000),
  pictures = "http://localhost/pictures/",
}: WorldOptions = {}): World {
  const chain = new LocalChain({ clock, check: (act) => records.check(act) });
  const records = new NetworkRecords(clock, {
    height: () => chain.height,
    balance: (address) => chain.unspent([address]).reduce((sum, { amount }) => sum + Math.round(amount * COIN), 0),
  });

  const now = clock();
  const { people, acts, videos } = writeHistory({ seed, now, pictures });
  for (const { address, phrase } of people)
    for (let piece = 0; piece < PIECES[phrase === undefined ? "others" : "played"]; piece += 1)
      chain.give(address, PIECE);
  chain.mine();
  for (const act of acts) records.file(act, chain.height - Math.floor((now - act.time) / SECONDS_OF_BLOCK));
  for (const [link, video] of videos) records.addVideo(link, video);

  chain.listeners.act.add((act, height) => records.file(act, height));
  const { forget } = chain;
  chain.forget = (txid) => {
    forget.call(chain, txid);
    records.forget(txid);
  };
  return { chain, records, people, clock };
}

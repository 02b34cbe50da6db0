/** Puts chain, records and people together: the world that the local network serves. */
import { LocalChain } from "./chain/chain";
import { spend } from "./chain/spending";
import { FIRST_WALLET } from "./chain/wallets";
import type { Clock, World } from "./contract";
import { settle, writeHistory } from "./people/history";
import { OFFICIAL } from "./people/latecomers";
import { pastPayments } from "./people/payments";
import { NetworkRecords } from "./records/records";

export interface WorldOptions {
  /** The same seed makes the same people, who have said the same. */
  readonly seed?: string;
  readonly clock?: Clock;
  /** Address of the folder of pictures, with a slash at its end. */
  readonly pictures?: string;
  /** Port of the sites of mini-apps. */
  readonly apps?: number;
  /** As `HistoryOptions` says. */
  readonly isOnShow?: boolean;
  /** Those whom people can sign in as have paid others, and got coins from them. */
  readonly hasPayments?: boolean;
}

const COIN = 100_000_000;
const SECONDS_OF_BLOCK = 60;
/** Coins come in pieces, since the change of an act rests for some blocks. People with a phrase are there to be played. */
const PIECES = { played: 20, others: 2 };
const PIECE = 10 * COIN;
/** In the wallet that pays newcomers. */
const STOCK = 2000 * COIN;
/** Keeps coins in a node, and has earned some. */
const KEEPER = "Wren Okafor";
const EARNED = 2.5 * COIN;
/** So many blocks ago everybody got their first coins: nobody hears of them as news. */
const BLOCKS_SINCE = 200 * 1440;

export function startWorld({
  seed = "corvella",
  clock = () => Math.floor(Date.now() / 1000),
  pictures = "http://localhost/pictures/",
  apps = 8089,
  isOnShow = false,
  hasPayments = isOnShow,
}: WorldOptions = {}): World {
  /** Where the chain's clock stands while its past is made. */
  let moment = hasPayments ? clock() - BLOCKS_SINCE * SECONDS_OF_BLOCK : undefined;
  const chain = new LocalChain({ clock: () => moment ?? clock(), check: (act) => records.check(act) });
  const view = {
    height: () => chain.height,
    balance: (address: string) =>
      chain.unspent([address]).reduce((sum, { amount }) => sum + Math.round(amount * COIN), 0),
  };
  const records = new NetworkRecords(clock, view, () => {
    const { acts, videos } = writeHistory({ seed, now, pictures, apps, isOnShow, settlers });
    for (const act of acts) records.file(act, begin - Math.floor((now - act.time) / SECONDS_OF_BLOCK));
    for (const [link, video] of videos) records.addVideo(link, video);
  });

  const settlers = settle(seed);
  const { people } = settlers;
  for (const { address, phrase } of people) {
    const pieces = PIECES[phrase === undefined ? "others" : "played"];
    if (hasPayments && phrase !== undefined) chain.stock(address, pieces * PIECE, pieces);
    else for (let piece = 0; piece < pieces; piece += 1) chain.give(address, PIECE);
  }
  chain.stock(FIRST_WALLET.address, STOCK, 200);
  chain.mine();
  const keeper = people.find(({ name }) => name === KEEPER);
  if (keeper) chain.stake(keeper.address, EARNED);
  chain.mine();
  chain.height += BLOCKS_SINCE;
  const now = clock();
  const begin = chain.height;

  chain.listeners.act.add((act, height) => records.file(act, height));
  const { forget } = chain;
  chain.forget = (txid) => {
    forget.call(chain, txid);
    records.forget(txid);
  };
  if (hasPayments) {
    chain.isTrusting = true;
    for (const { payer, age, spending } of pastPayments({ people, records })) {
      moment = now - age;
      chain.height = begin - Math.floor(age / SECONDS_OF_BLOCK);
      chain.send(spend(chain, payer, spending), spending.act?.record, spending.act?.tag);
      chain.mine();
    }
    chain.isTrusting = false;
    moment = undefined;
    chain.height = begin;
  }
  const official = people.find(({ name }) => name === OFFICIAL)?.address;
  return { chain, records, people, official, clock };
}

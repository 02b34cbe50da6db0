/**
 * The nodes that the application talks to when no proxy answers. Anybody may run one, so each is looked at before it is asked anything, and left
 * alone while it differs from most.
 */
import { Shared } from "../../base/async";
import { CodedError } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import { isPrivateHost } from "../../base/private-hosts";
import { shuffled } from "../../base/random";
import { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import { randomizer } from "../../base/weighted-choice";
import type { SeedNode } from "../../page/configuration";
import { tell } from "../../page/listeners";
import { isOver, TOO_LATE } from "../failures";
import { failure } from "./calls";
import type { NodePool, PoolNode } from "./contract";
import { Heights, TOLERANCE, type Claim } from "./heights";
import { LocalNode, type NodeHost } from "./node";
import { hostOf, hostsIn } from "./peers";
import { MAIN_PORTS, seedsOf } from "./seeds";
import type { KeptNode, LocalNodeStore } from "./store";

export interface PoolHost extends Omit<NodeHost, "hear"> {
  readonly seeds: readonly SeedNode[];
  /** The test network. */
  readonly test: boolean;
  readonly store: LocalNodeStore;
  /** From 0 up to, not including, 1. */
  readonly random: () => number;
  /** Whether nodes may have lines of their own now, on which they tell of blocks. */
  readonly mayOpenSocket: () => boolean;
  /** Tells when the network or the page comes back. Answers how to stop. */
  onReturn(hear: () => void): () => void;
}

/** With so many nobody looks for more. */
const ENOUGH = 3;
/** How many are looked at side by side. Slow ones hold nobody up for longer than the pause, in milliseconds. */
const BATCH = { size: 5, pause: 400 };
/** The first ones are asked as soon as three agree, or after so many milliseconds: on a slow line the first voice may be the one that is wrong. */
const CAUTION = 8000;
const PASS = 5000;
/** How long somebody waits for a node. */
const PATIENCE = 30_000;
/** How long the time is waited for: by then those that are well have told it. */
const TIME_PATIENCE = 3000;
/** Nodes that don't tell of blocks are asked for their height so often, while the pool has been asked for something lately. */
const HEIGHT_PAUSE = 30_000;
const LATELY = 300_000;
/** Below it a node of the main network has hardly begun to load its chain. */
const FLOOR = 3_850_000;
const REMEMBERED = 5;
/** In use for so long before it may be forgotten. */
const GRACE = 60_000;
/** How many nodes are asked for their peers, how many of those are looked at side by side, and how many are enough to go on without seeds. */
const SOURCES = 5;
const CANDIDATES = 3;
const RESERVE = 10;
/** Versions of nodes that answer wrongly. */
const BAD_VERSIONS = new Set(
  "0.22.6 0.22.5 0.22.4 0.22.3 0.22.2 0.22.0 0.22.1 0.21.1 0.21.2 0.21.3 0.20.29 0.20.28 0.20.27 0.20.26 0.20.25 0.20.24 0.20.23 0.20.22".split(
    " ",
  ),
);

export class LocalNodeManager implements NodePool {
  readonly #host: PoolHost;
  readonly #mayBePrivate: boolean;
  readonly #heights: Heights;
  readonly #nodes = new Map<string, LocalNode>();
  readonly #listeners = new Map<string, (height: number) => void>();
  /** Who waits for a node. */
  readonly #waiting = new Set<() => void>();
  #scope = new Scope();
  #shared = new Shared<void>();
  #started: Promise<void> | undefined;
  #startedAt = 0;
  /** During the first search: the nodes that name the same latest block, by its hash. */
  readonly #latest = new Map<string, { readonly quickest: LocalNode; readonly heights: Heights }>();
  #hasLooked = false;
  /** When nodes were last asked for their peers, by key. */
  readonly #askedPeers = new Map<string, number>();
  /** Somebody waits for the search that goes on. */
  #isUrgent = false;
  /** When all nodes were last asked in vain. */
  #searchedAt = -Infinity;
  #fixed: string | undefined;
  #best: LocalNode | undefined;
  #askedAt = -Infinity;
  #toldHeight = 0;

  constructor(host: PoolHost) {
    this.#host = host;
    this.#heights = new Heights(host.now);
    this.#mayBePrivate = host.seeds.some((seed) => isPrivateHost(seed.host));
  }

  init(): Promise<void> {
    return (this.#started ??= this.#start());
  }

  destroy(): void {
    this.#scope.close();
    this.#scope = new Scope();
    this.#shared = new Shared();
    for (const node of this.#nodes.values()) node.forget();
    this.#nodes.clear();
    this.#heights.clear();
    this.#host.store.close();
    this.#started = undefined;
    this.#best = undefined;
    this.#hasLooked = false;
    this.#searchedAt = -Infinity;
    this.#askedPeers.clear();
    this.#latest.clear();
    this.#wake();
  }

  async best({ until }: { readonly until?: number } = {}): Promise<PoolNode> {
    const { now } = this.#host;
    this.#askedAt = now();
    const end = Math.min(until ?? Infinity, now() + PATIENCE);
    let hasSearched = false;
    for (;;) {
      if (isOver(until)) throw new CodedError(TOO_LATE);
      const node = this.#choose();
      if (node) return node;
      // Whoever asks just after others have looked in vain needn't look again
      const isVain = hasSearched || (!this.#shared.has("search") && Math.abs(now() - this.#searchedAt) < PASS);
      if (isVain || now() >= end || !this.#started) throw failure(-1, "node");
      const search = this.#search(true).then(() => void (hasSearched = true));
      // Timers rest in hidden pages: who wakes late looks at the clock
      await Promise.race([search, this.#arrival(), waitPromise(end - now())]);
    }
  }

  several(most: number): readonly PoolNode[] {
    return this.#usable
      .toSorted((one, other) => Number(one.isSilent) - Number(other.isSilent) || other.rating - one.rating)
      .slice(0, most);
  }

  find(key: string): PoolNode | undefined {
    if (key === "") return undefined;
    return (
      this.#nodes.get(key) ??
      [...this.#nodes.values()].find(({ host, port }) => host === key || `${host}:${port}` === key)
    );
  }

  fix(key: string | undefined): void {
    this.#fixed = key;
  }

  get common(): NodePool["common"] {
    const { heights } = (this.#usable.length === 0 && this.#vouched) || { heights: this.#heights };
    return heights.common;
  }

  async learnTime(): Promise<void> {
    if (this.#heights.knowsTime && !this.#shared.has("time")) return;
    await this.#shared.run("time", async () => {
      const used = [...this.#nodes.values()].filter(({ inited }) => inited);
      await Promise.race([Promise.all(used.map((node) => this.#askAgain(node))), waitPromise(TIME_PATIENCE)]);
    });
  }

  onBlock(hear: (height: number) => void): () => void {
    const key = makeid();
    this.#listeners.set(key, hear);
    return () => void this.#listeners.delete(key);
  }

  get works(): boolean {
    return this.#usable.length > 0 || this.#vouched !== undefined;
  }

  getnodes(): ReturnType<NodePool["getnodes"]> {
    return this.#reports(() => true);
  }

  info(): object {
    return {
      count: this.#nodes.size,
      inited: true,
      queuelength: 0,
      countuse: this.#usable.length,
      nodes: this.#reports(({ inited }) => inited),
      tmp: this.#reports(({ inited }) => !inited),
      peers: Object.fromEntries(this.#askedPeers),
    };
  }

  get #usable(): readonly LocalNode[] {
    const mayWait = !this.#hasLooked && this.#nodes.size >= ENOUGH && this.#host.now() - this.#startedAt < CAUTION;
    const isEarly = mayWait && !this.#heights.isCertain;
    return isEarly ? [] : [...this.#nodes.values()].filter(({ isUsable }) => isUsable);
  }

  /**
   * During the first search: nodes that name the same latest block, and so have the same chain. With enough of those
   * the first posts needn't wait until every node has told everything.
   */
  get #vouched(): { readonly quickest: LocalNode; readonly heights: Heights } | undefined {
    return [...this.#latest.values()].find(({ heights }) => heights.isCertain);
  }

  async #start(): Promise<void> {
    const scope = this.#scope;
    this.#startedAt = this.#host.now();
    for (const seed of seedsOf(this.#host.seeds, this.#host.test)) this.#add({ ...seed, stable: true });
    scope.interval(() => void this.#look(), PASS);
    scope.own(this.#host.onReturn(() => this.#comeBack()));
    const remembered = this.#remember().catch(() => {});
    await this.#search();
    if (!this.works) {
      // A database that doesn't open is no reason to wait
      await Promise.race([remembered, waitPromise(BATCH.pause)]);
      await this.#search();
    }
    // Peers are asked for in the next pass: whoever waits for the first posts needs the line
  }

  #add(node: ConstructorParameters<typeof LocalNode>[0]): LocalNode {
    const made = this.#make(node);
    this.#nodes.set(made.key, made);
    return made;
  }

  #make(node: ConstructorParameters<typeof LocalNode>[0]): LocalNode {
    return new LocalNode(node, {
      ...this.#host,
      hear: ({ key, stable }, block) => {
        if (!this.#nodes.has(key)) return;
        this.#heights.note(key, block, stable);
        this.#judgeSoon();
      },
    });
  }

  /**
   * Judges once for all that comes within a moment: nodes tell of a block at about the same time, and one that never
   * stops telling must not hold up the page.
   */
  #judgeSoon(): void {
    const scope = this.#scope;
    void this.#shared.run("judge", async () => {
      await waitPromise(BATCH.pause / 4);
      if (!scope.closed) this.#judge();
    });
  }

  /** Some of the nodes that were well before; bad versions are forgotten for good. */
  async #remember(): Promise<void> {
    const { store, random, test } = this.#host;
    const scope = this.#scope;
    const kept = await store.loadAll();
    const isBad = ({ version }: Partial<KeptNode>) => BAD_VERSIONS.has(String(version));
    for (const { key } of kept.filter(isBad)) if (key) store.remove(key).catch(() => {});
    const chain = test ? "test" : "main";
    const fit = kept.filter(
      (node) =>
        !isBad(node) &&
        !node.local &&
        (node.bchain ?? chain) === chain &&
        hostOf(node.host, this.#mayBePrivate) !== undefined &&
        !this.#nodes.has(node.key ?? ""),
    );
    if (scope.closed) return;
    for (const { host = "", port, sport, ws, sws, ...rest } of shuffled(fit, random).slice(0, REMEMBERED))
      this.#add({ ...rest, ...MAIN_PORTS, ...defined({ port, sport, ws, sws }), host, stable: false });
  }

  /** What is done every few seconds. */
  async #look(): Promise<void> {
    // Tor may have been switched on for everything
    if (!this.#host.mayOpenSocket()) for (const node of this.#nodes.values()) node.closeSocket();
    if (!this.#host.isOnline()) return;
    for (const node of this.#nodes.values()) node.refreshSocket();
    this.#forgetSurplus();
    await this.#search();
    await this.#askHeights();
    if (this.#askedPeers.size === 0) await this.#discover();
  }

  #comeBack(): void {
    for (const node of this.#nodes.values()) {
      node.hurry();
      node.refreshSocket(true);
    }
    void this.#search();
    void this.#askHeights();
  }

  /**
   * Looks at nodes that can't be used, in random order, until there are enough. Those that failed lately are left out, unless somebody waits
   * for one.
   */
  #search(isUrgent = false): Promise<void> {
    this.#isUrgent ||= isUrgent;
    return this.#shared.run("search", async () => {
      const { now, random } = this.#host;
      const scope = this.#scope;
      const tried = new Set<LocalNode>();
      const running = new Set<Promise<void>>();
      let begun = -Infinity;
      while (!scope.closed && this.#usable.length < ENOUGH) {
        // One of the first may be silent for ever. When all others have spoken and don't agree, nobody waits for it
        if (running.size <= 1 || now() - begun >= BATCH.pause) {
          const left = [...this.#nodes.values()].filter(
            (node) => !node.isUsable && !tried.has(node) && (this.#isUrgent || node.isDue()),
          );
          const batch = shuffled(left, random).slice(0, BATCH.size);
          if (batch.length === 0 && running.size === 0) break;
          if (batch.length > 0) begun = now();
          for (const node of batch) {
            tried.add(node);
            const asked = this.#ask(node).finally(() => running.delete(asked));
            running.add(asked);
          }
        }
        await Promise.race([...running, waitPromise(BATCH.pause)]);
        if (this.works) this.#wake();
      }
      this.#isUrgent = false;
      if (scope.closed) return;
      // Whoever waits hears it before the search counts as over
      this.#hasLooked = true;
      this.#latest.clear();
      this.#judge();
      for (const node of tried) this.#rest(node);
      if (!this.works && [...this.#nodes.values()].every((node) => tried.has(node))) this.#searchedAt = now();
    });
  }

  async #ask(node: LocalNode): Promise<void> {
    const scope = this.#scope;
    const claim = await node.ask((latest) => this.#hearLatest(node, latest)).catch(() => undefined);
    if (scope.closed || !this.#nodes.has(node.key)) return;
    if (claim) this.#admit(node, claim);
    if (!this.#shared.has("search")) this.#rest(node);
    if (node.allowRpc) node.hurry();
    // Nobody is left alone for longer because this device, or its Tor, had no network
    else if (this.#host.isOnline()) node.wait();
  }

  #hearLatest(node: LocalNode, claim: Claim): void {
    const { hash } = claim;
    if (this.#hasLooked || hash === "" || !this.#nodes.has(node.key) || !this.#isFit(node)) return;
    const alike = this.#latest.get(hash) ?? { quickest: node, heights: new Heights(this.#host.now) };
    alike.heights.note(node.key, claim, node.stable);
    this.#latest.set(hash, alike);
    if (this.#vouched) this.#wake();
  }

  /** A node that isn't in use tells of no more blocks. So after the search it has no say about the height. */
  #rest({ inited, key }: LocalNode): void {
    if (!inited) this.#heights.rest(key);
  }

  #admit(node: LocalNode, claim: Claim): void {
    node.canuse = this.#isFit(node);
    // On another chain its blocks have nothing to do with ours
    if (!node.canuse) this.#heights.forget(node.key);
    else this.#heights.note(node.key, claim, node.stable);
    if (node.canuse && !node.allowRpc && this.#heights.agrees(node.key)) this.#keep(node);
    this.#judge();
  }

  #isFit({ bchain, height }: LocalNode): boolean {
    const { test } = this.#host;
    return (bchain ?? (test ? "test" : "main")) === (test ? "test" : "main") && height >= (test ? 1 : FLOOR);
  }

  /** Somebody has said something new: who agrees with most may have changed. */
  #judge(): void {
    const heard = [...this.#nodes.values()].filter(({ key }) => this.#heights.hears(key));
    for (const node of heard) node.allowRpc = node.canuse && this.#heights.agrees(node.key);
    // No more than are needed: each one in use has a line of its own
    const left = heard.filter(({ inited, allowRpc }) => !inited && allowRpc);
    const missing = ENOUGH - heard.filter(({ isUsable }) => isUsable).length;
    for (const node of left.slice(0, Math.max(0, missing))) node.use();
    if (!this.works) return;
    this.#wake();
    const height = this.common?.height ?? 0;
    // A height that has proved false must not hide the true ones that follow
    const wasFalse = height < this.#toldHeight - TOLERANCE;
    if (height <= this.#toldHeight && !wasFalse) return;
    this.#toldHeight = height;
    tell(this.#listeners, height);
  }

  #wake(): void {
    for (const go of this.#waiting) go();
    this.#waiting.clear();
  }

  #arrival(): Promise<void> {
    return new Promise((resolve) => this.#waiting.add(resolve));
  }

  /** The same one for as long as it does well: answers of different nodes may be a block apart. */
  #choose(): PoolNode | undefined {
    const fixed = this.#fixed === undefined ? undefined : this.find(this.#fixed);
    if (fixed) return fixed;
    const usable = this.#usable;
    if (usable.length === 0) return this.#vouched?.quickest;
    if (this.#best && usable.includes(this.#best) && this.#best.isWorking) return this.#best;
    const total = usable.reduce((sum, { rating }) => sum + rating, 0);
    const { random } = this.#host;
    // A tiny random part decides between equal ones
    const weighed = usable.map((node) => ({
      node,
      probability: (total > 0 ? node.rating / total : 0) + random() / 10_000,
    }));
    this.#best = randomizer(weighed, "probability", random)?.node;
    this.#best?.refreshSocket(true);
    return this.#best;
  }

  #forgetSurplus(): void {
    const used = [...this.#nodes.values()].filter(({ inited }) => inited);
    const since = this.#host.now() - GRACE;
    const score = (node: LocalNode) => node.rating + (node.isUsable ? 1000 : 0);
    const surplus = used
      .filter(
        (node) => !node.stable && node !== this.#best && node.key !== this.#fixed && (node.initedTime ?? 0) <= since,
      )
      .toSorted((one, other) => score(one) - score(other))
      .slice(0, Math.max(0, used.length - ENOUGH));
    for (const node of surplus) {
      node.forget();
      this.#heights.forget(node.key);
    }
  }

  /** Asks nodes for their height that have no socket on which they would tell of blocks. */
  async #askHeights(): Promise<void> {
    const now = this.#host.now();
    const askedAt = Math.max(this.#askedAt, ...[...this.#nodes.values()].map(({ calledAt }) => calledAt));
    if (now - askedAt > LATELY) return;
    const quiet = [...this.#nodes.values()].filter(
      (node) => node.inited && !node.hasSocket && Math.abs(now - node.toldAt) >= HEIGHT_PAUSE,
    );
    const best = quiet.toSorted((one, other) => other.rating - one.rating).slice(0, BATCH.size);
    await Promise.all(best.map((node) => this.#askAgain(node)));
  }

  #askAgain(node: LocalNode): Promise<void> {
    return this.#shared.run(node.key, () => this.#ask(node));
  }

  /** Asks some nodes for their peers, and takes those that are well. */
  #discover(): Promise<void> {
    return this.#shared.run("discover", async () => {
      const scope = this.#scope;
      const known = this.#nodes.size;
      for (const source of shuffled(this.#usable, this.#host.random).slice(0, SOURCES)) {
        this.#askedPeers.set(source.key, this.#host.now());
        const answer = await source.peers().catch(() => undefined);
        if (scope.closed || this.#nodes.size >= known + RESERVE) return;
        const strangers = hostsIn(answer, this.#mayBePrivate, this.#host.random)
          .filter((host) => !this.find(host))
          .map((host) => this.#make({ ...MAIN_PORTS, host, name: host }));
        while (strangers.length > 0 && this.#nodes.size < known + RESERVE && !scope.closed)
          await Promise.all(strangers.splice(0, CANDIDATES).map((node) => this.#meet(node, scope)));
      }
    });
  }

  /**
   * Strangers have to agree with most before they are known at all. Then they wait until they are needed: a list full
   * of somebody's own nodes must not become the majority.
   */
  async #meet(node: LocalNode, scope: Scope): Promise<void> {
    const claim = await node.ask().catch(() => undefined);
    if (!claim || scope.closed || !this.#isFit(node) || !this.#heights.agrees(node.key, claim)) return;
    this.#nodes.set(node.key, node);
    if (this.#usable.length < ENOUGH) this.#admit(node, claim);
    else this.#keep(node);
  }

  #keep(node: LocalNode): void {
    const { canuse: _, backward: __, service: ___, ...kept } = node.export();
    this.#host.store.put({ ...kept, allowRpc: true }).catch(() => {});
  }

  #reports(isWanted: (node: LocalNode) => boolean): ReturnType<NodePool["getnodes"]> {
    const all = [...this.#nodes.values()];
    const total = all.reduce((sum, { isUsable, rating }) => sum + (isUsable ? rating : 0), 0);
    const share = ({ isUsable, rating }: LocalNode) => (isUsable && total > 0 ? rating / total : 0);
    return Object.fromEntries(all.filter(isWanted).map((node) => [node.key, node.report(share(node))]));
  }
}

function defined<Value extends object>(value: Value): { [Name in keyof Value]: NonNullable<Value[Name]> } {
  return Object.fromEntries(Object.entries(value).filter(([, one]) => one !== undefined && one !== null)) as never;
}

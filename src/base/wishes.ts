/** Two more helpers against races, beside those of `async.ts`, for code that comes after the first screen. */

/**
 * For buttons that people press again before the answer is there. One `send` runs at a time; of the wishes made meanwhile
 * only the last is sent, and only if it differs from what was sent. The promise settles when the last wish has arrived.
 */
export function lastWish<Wish>(send: (wish: Wish) => Promise<void>): (wish: Wish) => Promise<void> {
  let wanted: Wish;
  let running: Promise<void> | undefined;
  const work = async () => {
    try {
      let sent: Wish;
      do {
        sent = wanted;
        // `send` may fail at once. In a function of its own that happens only after `running` is set
        await (async () => send(sent))();
      } while (!Object.is(sent, wanted));
    } finally {
      running = undefined;
    }
  };
  return (wish) => {
    wanted = wish;
    running ??= work();
    return running;
  };
}

/** Does each thing once. What fails, as things do without a connection, is done with the next call. */
export function onceEach(): (name: string, work: () => Promise<unknown>) => void {
  const done = new Set<string>();
  return (name, work) => {
    if (done.has(name)) return;
    done.add(name);
    void work().catch(() => done.delete(name));
  };
}

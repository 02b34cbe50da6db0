/** Where links, notices and shared things from outside wait until the person has unlocked the page. Of each kind only the last one does. */

/** What wants to open something. */
export type Slot = "nav" | "share" | "connect" | "chat";

export class Gate {
  readonly #waiting = new Map<Slot, { readonly address: string; resolve(goesOn: boolean): void }>();

  /** Settles with true when it may go on. `address` is whose page it was meant for. */
  wait(slot: Slot, address: string): Promise<boolean> {
    this.#waiting.get(slot)?.resolve(false);
    return new Promise((resolve) => this.#waiting.set(slot, { address, resolve }));
  }

  /** Lets everything go on that was meant for this person; nobody's goes on without one. */
  open(address: string | undefined): void {
    const waiting = [...this.#waiting.values()];
    this.#waiting.clear();
    for (const request of waiting) request.resolve(request.address === address);
  }
}

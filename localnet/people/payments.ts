/** What people have paid each other in the last weeks, so that whoever signs in finds a wallet that has been used. */
import type { Spending } from "../chain/spending";
import type { Person, World } from "../contract";
import { ask } from "../proxy/ask";
import { DAY } from "./chronicle";

interface PastPayment {
  readonly payer: Person;
  /** Seconds before the world began. */
  readonly age: number;
  readonly spending: Spending;
}

/** How many days ago, with whom, how many coins came or, below 0, went, and the words with them: a message, or a comment under the latest post. */
type Line = readonly [days: number, other: string, coins: number, words: string, isComment?: true];

const COIN = 100_000_000;
/** The words that the application itself sends with a donation. */
const DONATION = "a:donate";

/**
 * Of those whom people can sign in as. Coins for an author who sells subscriptions would count for one, so only the shop gets some, more than
 * a month ago. The chain takes messages of 80 bytes: half as many Russian letters.
 */
const BOOKS: Readonly<Record<string, readonly Line[]>> = {
  "Nora Vance": [
    [0.02, "Samuel Okoro", 2, "For a bigger bowl.", true],
    [0.11, "Kenji Moriyama", -0.5, DONATION],
    [1.03, "Marta Lindqvist", 6, "Two loaves. One survived the way home."],
    [4.16, "Callum Firth", -4.5, "Postage for four loaves, weather permitting."],
    [9.05, "Дмитрий Солнцев", 0.5, DONATION],
    [16.13, "Ilse Okonkwo-Brandt", -14, "pay_1400"],
    [23.02, "Wren Okafor", 3, "One loaf. The jigsaw can wait."],
  ],
  "Дмитрий Солнцев": [
    [0.03, "Зоя Громова", 2, "За тишину. В пятом вагоне такой не выдают.", true],
    [2.12, "Friedrich Amsel", -6, "За часы. Теперь опаздываю точно."],
  ],
  "Wren Okafor": [
    [1.09, "Kenji Moriyama", 1.5, "Half of your ticket. The roof won."],
    [33.04, "Marta Lindqvist", -8.5, "pay_850"],
  ],
  "Tilda Brimm": [
    [0.06, "Samuel Okoro", -1, "One tea on the night train."],
    [6.1, "Hazel Whitcombe", 2, "You brought back the basket. Nobody brings back the basket."],
  ],
};

/** Oldest first. */
export function pastPayments(world: Pick<World, "people" | "records">): readonly PastPayment[] {
  const find = (name: string): Person => {
    const found = world.people.find((person) => person.name === name);
    if (!found) throw new Error(`${name} lives here`);
    return found;
  };
  const comment = (author: string, message: string): Spending["act"] => {
    const { contents } = ask(world, "getprofilefeed", 0, "", 1, "", [], [], [], [], [], "", author, "", "", "");
    const msg = JSON.stringify({ message, url: "", images: [], info: "" });
    return { tag: "comment", record: { postid: contents[0]?.txid, parentid: "", answerid: "", msg } };
  };
  return Object.entries(BOOKS)
    .flatMap(([name, lines]) =>
      lines.map(([days, other, coins, words, isComment]): PastPayment => {
        const [payer, receiver] = coins > 0 ? [find(other), find(name)] : [find(name), find(other)];
        const pays = { [receiver.address]: Math.abs(coins) * COIN };
        const said = isComment ? { act: comment(receiver.address, words) } : { message: words };
        return { payer, age: Math.round(days * DAY), spending: { pays, ...said } };
      }),
    )
    .toSorted((one, other) => other.age - one.age);
}

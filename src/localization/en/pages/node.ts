/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";

/**
 * The name goes into both kinds of text. The two entries with bold words are built with markup,
 * because the English test rejects tags in a plain string; easyNode_e2001 has no tags, so an
 * ordinary template is enough.
 */
export const texts = (name: string) => ({
  IHave: "I have",
  downloadNode: "Get the Windows app with the node",
  months: "Months",
  year: "Year",
  stakingCalculator: "Staking Calculator - calculate how much you earn by putting Zeltcoin (ZELT) into a node.",
  easyNode_e2000: markup`Speak freely and <b>earn</b> coins`,
  easyNode_e2001: `Zeltcoin (ZELT) is the coin of ${name}. Nobody sells it from a central place: the network itself gives it to those who keep it running and to those who write what others like.`,
  easyNode_e2002: markup`A node is a program that keeps a copy of ${name} and passes it on. Whoever runs one <b>earns</b> new coins for it. The more coins you keep in your node, the more you <b>earn</b>. You need a computer that stays on, and at least 50 GB of free space on an SSD.`,
  nodeAssumes: "Worked out with fixed figures, as if you took out what you earn. Nobody can promise it",
});

/**
 * This block only exists for the type checker and leaves nothing in the running program. The texts
 * themselves reach the screen through the exported function.
 */
declare module "../../texts" {
  // ReturnType looks at the result and not at the parameter, so English describes the finished
  // texts with the name already filled in.
  interface English extends ReturnType<typeof texts> {}
}

/** Whoever answers a comment in the frame goes on at that comment on the site. */
import { Presses as Whole } from "../../../../components/comments/presses";
import { openOnSite } from "../../../on-site";
import { hrefOf } from "./comment-acts";

export type { PressesHost } from "../../../../components/comments/presses";

export class Presses extends Whole {
  constructor(...[screen, options, host]: ConstructorParameters<typeof Whole>) {
    super(screen, options, { ...host, answer: async (comment) => openOnSite(screen.app, hrefOf(comment)) });
  }
}

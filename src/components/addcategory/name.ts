/** Names of people's own topics. */
import { flb } from "../../base/letters";

const OTHER_THAN_WORDS = /[^\p{L}\p{M}\p{N}_ ]/gu;

/** Letters and digits of every script, with a capital at the beginning. */
export function topicName(typed: string): string {
  return flb(typed.replace(OTHER_THAN_WORDS, ""));
}

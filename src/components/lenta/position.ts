/** The reader's place as the address's parameter `fx` says it: the post after which to go on, and the chain's height then. */
import { hexDecode, hexEncode } from "../../base/hex-text";

export interface Position {
  readonly block: number;
  readonly b: string;
}

export function writePosition({ block, b }: Position): string {
  return hexEncode(JSON.stringify({ block, b, fp: "" }));
}

/** Nothing for what somebody has made up. */
export function readPosition(fx: string | undefined): Position | undefined {
  if (!fx) return undefined;
  try {
    const { block, b } = JSON.parse(hexDecode(fx)) as { readonly block?: unknown; readonly b?: unknown };
    return typeof b === "string" && b !== "" ? { block: Number(block) || 0, b } : undefined;
  } catch {
    return undefined;
  }
}

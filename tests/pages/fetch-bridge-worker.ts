/** Counts what comes over the bridge, and keeps none of it. */
import { codeOf } from "../../src/base/coded-error";
import { Broadcaster } from "../../src/net/broadcaster";
import { FetchReceiver } from "../../src/net/fetch-receiver";

const ask = FetchReceiver.init("ExtendedFetch");

async function load(address: string): Promise<number | string> {
  try {
    let length = 0;
    const reader = (await ask(new Request(address))).body!.getReader();
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) length += piece.value.length;
    return length;
  } catch (error) {
    return codeOf(error);
  }
}

addEventListener("message", ({ data }) => {
  new Broadcaster(String(data)).handle("load", (address) => load(String(address)));
  postMessage("ready");
});

import { expect, onTestFinished, test } from "vitest";
import { WebSocket } from "ws";
import { Tracker } from "./tracker";

test("viewers of one film are brought together, and who has left is offered nothing", async () => {
  const tracker = new Tracker();
  await tracker.listen(0);
  onTestFinished(() => tracker.close());
  const viewer = async (peer_id: string, info_hash = "film") => {
    const socket = new WebSocket(tracker.address);
    const heard: unknown[] = [];
    socket.on("message", (data: Buffer) => heard.push(JSON.parse(data.toString())));
    await new Promise((resolve) => socket.once("open", resolve));
    const say = (words: object) => socket.send(JSON.stringify({ action: "announce", info_hash, peer_id, ...words }));
    return { heard, say };
  };
  const [ann, ben, carl, dora] = [
    await viewer("ann"),
    await viewer("ben"),
    await viewer("carl"),
    await viewer("dora", "other"),
  ];
  const common = { action: "announce", info_hash: "film" };
  ann.say({ left: 0 });
  await expect.poll(() => ann.heard).toEqual([{ ...common, interval: 30, complete: 1, incomplete: 0 }]);
  dora.say({});
  carl.say({ event: "started" });
  await expect.poll(() => carl.heard).toHaveLength(1);
  carl.say({ event: "stopped" });
  carl.say({ answer: "to nobody", to_peer_id: "nobody" });
  ben.say({ offers: [1, 2].map((offer_id) => ({ offer_id, offer: { sdp: offer_id } })) });
  await expect.poll(() => ann.heard.slice(1)).toEqual([{ ...common, peer_id: "ben", offer_id: 1, offer: { sdp: 1 } }]);
  ann.say({ answer: { sdp: "yes" }, offer_id: 1, to_peer_id: "ben" });
  await expect
    .poll(() => ben.heard)
    .toEqual([
      { ...common, interval: 30, complete: 1, incomplete: 1 },
      { ...common, peer_id: "ann", offer_id: 1, answer: { sdp: "yes" } },
    ]);
  expect([carl.heard, dora.heard].map((all) => all.length)).toEqual([1, 1]);
  // Offers go to one viewer after the other
  for (const offer_id of [3, 4]) carl.say({ offers: [{ offer_id, offer: {} }] });
  await expect
    .poll(() => [ann.heard, ben.heard].map((all) => all.at(-1)))
    .toMatchObject([{ offer_id: 4 }, { offer_id: 3 }]);
});

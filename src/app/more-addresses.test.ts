// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { walletAddress } from "../identity/keys";
import { testApplication } from "./testing";
import moreAddresses from "./account/later/more-addresses";

test("coins are found however many addresses were made on another device", async () => {
  const { app, network, person } = await testApplication({ as: "Wren Okafor" });
  const { chain } = network.world;
  for (const n of [15, 25, 35]) chain.give(walletAddress(n, person("Wren Okafor").privateKey), 100_000_000);
  chain.mine();
  const looking = moreAddresses.start(app);
  // The page may be looking, too
  await expect.poll(() => app.user.wallet).toHaveLength(36);
  await looking;
});

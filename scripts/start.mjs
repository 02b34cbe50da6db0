/** Builds the application and serves it together with the local network: a newcomer needs nothing else. */
import { execFile } from "node:child_process";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { promisify } from "node:util";
import { root } from "./setup.mjs";
import "./build.mjs";

const { runnerImport } = await import("vite");
const { module } = await runnerImport(join(root, "localnet/network.ts"), { root, logLevel: "error" });
const port = Number(process.env.PORT || 8080);
try {
  const network = await module.startNetwork({
    folder: join(root, "dist"),
    port,
    captchas: "text",
    blockEvery: 10,
    invites: true,
    isOnShow: true,
    openNodes: "where possible",
    unlisted: true,
    ownProxy: true,
    // A folder for each port: stored posts name their pictures by addresses that contain it
    memory: join(root, `.cache/network/${port}`),
  });
  const { address, world, unlisted } = network;
  console.log(`Corvella is ready at ${address}`);
  const known = world.people.filter(({ phrase }) => phrase);
  const width = Math.max(...known.map(({ name }) => name.length));
  console.log("\nTo sign in as somebody who lives here, take one of these phrases:");
  for (const { name, phrase } of known) console.log(`  ${name.padEnd(width)}  ${phrase}`);
  const second = unlisted.record();
  console.log(
    `\n${module.ADMINISTRATORS.join(" and ")} may administer the proxies, in the account's hub under "System". Newcomers are paid with the key ${module.FIRST_WALLET.key}.`,
  );
  console.log(
    `A second proxy waits to be added there: host localhost, RPC port ${second.port}, WS port ${second.wss}.`,
  );
  obeyTerminal(network);
} catch (error) {
  if (error.code !== "EADDRINUSE") throw error;
  console.error(`Port ${error.port} is taken. The network needs ten in a row: PORT=${port + 10} npm start`);
  process.exit(1);
}

/**
 * Lets people see how the application takes a node's "no", blocks on order, an act that nodes have lost, a crowd of mini-apps, the end of all
 * proxies or of the second one, and a newer release.
 */
function obeyTerminal({ proxy: { faults }, proxies, unlisted, world, hosts, site }) {
  const { chain } = world;
  const usage =
    "refuse 29 (the next act or payment, with this code), mine 15 (blocks), forget (the last act), apps 500 (more mini-apps), films 300 (Nora Vance's own), proxies (ends them all, or brings them back), second (the same for the second one), release (builds anew, below open pages)";
  const sending = ["sendrawtransactionwithmessage", "sendrawtransaction"];
  // After these codes the application tries again at once, so the second try has to fail, too
  const repeated = [-26, -25, 16, 261];
  let waiting = "";
  const gone = new Set();
  /** Ends these proxies; if any of them is gone, brings them back. */
  const turn = (...all) => {
    const areGone = all.some((proxy) => gone.has(proxy));
    for (const proxy of all) {
      void proxy[areGone ? "listen" : "close"]();
      gone[areGone ? "delete" : "add"](proxy);
    }
    return areGone ? "Back again." : "Gone.";
  };
  chain.listeners.act.add(({ txid }, height) => {
    if (height === undefined) waiting = txid;
    else if (txid === waiting) waiting = "";
  });
  /** What people can type. Each command answers the line to print; nothing where "Done." says it all. */
  const commands = {
    refuse: (code) => {
      if (!code) return usage;
      return faults.next(sending, { refuse: code }, repeated.includes(code) ? 2 : 1);
    },
    mine: (blocks) => chain.mine(blocks || 1),
    proxies: () => turn(...proxies, unlisted),
    second: () => turn(unlisted),
    apps: (count) => hosts.apps.fill(count || 500),
    films: (count) => hosts.attic.fill("Nora Vance", count || 300),
    release: () => {
      // In a process of its own: the network goes on meanwhile
      promisify(execFile)(process.execPath, [join(root, "scripts/build.mjs")])
        .then(() => site.layOver(join(root, "dist")))
        .then(
          () => console.log("The next page that somebody loads runs the new release."),
          (error) => console.log(String(error)),
        );
      return "Building …";
    },
    forget: () => {
      if (waiting === "") return "Nothing waits for a block.";
      chain.forget(waiting);
      waiting = "";
      return undefined;
    },
  };
  console.log(`\nType here: ${usage}.`);
  createInterface({ input: process.stdin }).on("line", (line) => {
    const [command, word] = line.trim().split(/\s+/);
    const run = Object.hasOwn(commands, command) ? commands[command] : () => usage;
    console.log(run(Number(word)) ?? "Done.");
  });
}

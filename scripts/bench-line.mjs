/** Measures on a phone's line in the country how soon somebody reads who has nothing cached: a visitor, and a member, as after each release. */
import { execFileSync } from "node:child_process";
import { request as ask } from "node:http";
import { createSecureServer } from "node:http2";
import { buffer } from "node:stream/consumers";
import { brotliCompressSync, constants } from "node:zlib";
import { feedRequest, firstPost, median, POST, serveBarePage, signIn } from "./bench-home.mjs";
import { forgetRecords } from "./bench-member.mjs";

const RUNS = 5;
/** Milliseconds, and bytes a second. */
const LINE = { offline: false, latency: 150, downloadThroughput: 175_000, uploadThroughput: 175_000 };
/** Milliseconds that every answer of the network takes. */
const LATENCY = 50;
/** Nobody has signed the certificates of this machine. */
const options = { viewport: { width: 1280, height: 800 }, ignoreHTTPSErrors: true };

/** Rows for the benchmark's table. `network` serves the built application. */
export async function measureLine(browser, network) {
  const fronts = await openFronts(browser, network);
  const member = await browser.newContext(options);
  try {
    const page = await member.newPage();
    await signIn(page, fronts.address, network.world);
    await page.close();
    network.proxy.delay = LATENCY;
    const times = { bare: [], visitor: [], member: [] };
    // In turns, so that a slow moment of the machine hits all
    for (let run = 0; run < RUNS; run++) {
      const visitor = await browser.newContext(options);
      times.bare.push(await visit(visitor, fronts.bare));
      times.visitor.push(await visit(visitor, fronts.address));
      await visitor.close();
      times.member.push(await visit(member, fronts.address));
    }
    const [bare, visitor, own] = [times.bare, times.visitor, times.member].map(median);
    return [
      { what: "first post on a slow line, nothing cached, a visitor, ms", measured: visitor },
      { what: "the same, times a bare page", measured: visitor / bare, budget: 3.5 },
      { what: "a member there, times a bare page", measured: own / bare, budget: 4.2 },
      { what: "a member there, times a visitor", measured: own / visitor, budget: 1.2 },
    ];
  } finally {
    network.proxy.delay = 0;
    await member.close();
    fronts.close();
  }
}

async function visit(context, address) {
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await forgetRecords(page, address);
  await devtools.send("Network.clearBrowserCache");
  await page.goto("about:blank");
  await devtools.send("Network.enable");
  await devtools.send("Network.emulateNetworkConditions", LINE);
  await page.goto(address, { waitUntil: "commit" });
  const { time } = await page.evaluate(firstPost, POST);
  await page.close();
  return time;
}

/**
 * The network's servers as sites have them: over one connection many files travel side by side, and answers are compressed. Answers where the
 * application is then, and the page that does the least.
 */
async function openFronts(browser, { address, proxy }) {
  const request = [
    "req",
    "-x509",
    "-newkey",
    "rsa:2048",
    "-nodes",
    "-subj",
    "/CN=localhost",
    "-keyout",
    "-",
    "-out",
    "-",
  ];
  const pem = execFileSync("openssl", request, { stdio: ["ignore", "pipe", "ignore"] });
  const behind = await openFront(pem, proxy.port);
  const { port, pathname } = new URL(address);
  const record = JSON.stringify(proxy.record());
  const moved = JSON.stringify({ host: "localhost", port: behind.port, wss: behind.port, ssl: true });
  const site = await openFront(pem, port, (text) => text.replaceAll(record, moved));
  const applicationAddress = `https://localhost:${site.port}${pathname}`;
  const page = await serveBarePage(await feedRequest(browser, applicationAddress));
  const bare = await openFront(pem, page.address().port);
  return {
    address: applicationAddress,
    bare: `https://localhost:${bare.port}/`,
    close: () => [site, behind, bare, { server: page }].forEach(({ server }) => server.close()),
  };
}

/** `change` takes the text of the application's configuration. */
async function openFront(pem, port, change) {
  const server = createSecureServer({ key: pem, cert: pem, allowHTTP1: true }, (question, response) => {
    answer(question, port, change).then(
      ({ status, headers, body }) => response.writeHead(status, headers).end(body),
      () => response.destroy(),
    );
  });
  // The socket for notices opens, and nothing ever comes
  server.on("upgrade", (_, socket) => socket.on("error", () => {}));
  await new Promise((resolve) => server.listen(0, "127.0.0.1", resolve));
  return { server, port: server.address().port };
}

async function answer(question, port, change) {
  const { method, url } = question;
  const sent = Object.entries(question.headers).filter(([name]) => !/^(?::|host$|connection$|upgrade$)/.test(name));
  const body = await buffer(question);
  const reply = await new Promise((resolve, reject) => {
    ask({ host: "localhost", port, method, path: url, headers: Object.fromEntries(sent) }, resolve)
      .on("error", reject)
      .end(body);
  });
  // Of one connection, not of the answer
  const { connection: _, "transfer-encoding": __, "keep-alive": ___, ...headers } = reply.headers;
  const status = reply.statusCode;
  const whole = await buffer(reply);
  const given = change && url.endsWith("/config.js") ? Buffer.from(change(whole.toString())) : whole;
  if (headers["content-encoding"] || !/json|javascript|html/.test(headers["content-type"]))
    return { status, headers, body: given };
  delete headers["content-length"];
  const params = { [constants.BROTLI_PARAM_QUALITY]: 5 };
  return { status, headers: { ...headers, "content-encoding": "br" }, body: brotliCompressSync(given, { params }) };
}

// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from "vitest";
import { Chance } from "../../localnet/people/chance";
import { Chronicle } from "../../localnet/people/chronicle";
import { testApplication } from "../app/testing";
import { codeOf } from "../base/coded-error";
import type { InstalledApp, Manifest } from "./host-contract";
import { readRecord, registeredRecord } from "./records";

/** The sites of the local network's apps as a browser sees them; Node doesn't know their names. */
async function openHost(options: Parameters<typeof testApplication>[0] = {}) {
  const page = await testApplication(options);
  const { app, network, person } = page;
  const { apps } = network.hosts;
  const asked: string[] = [];
  const browserFetch = fetch;
  vi.stubGlobal("fetch", (...request: Parameters<typeof fetch>) => {
    const address = new URL(request[0] instanceof Request ? request[0].url : request[0], location.href);
    if (!address.hostname.endsWith(".localhost")) return browserFetch(...request);
    asked.push(address.pathname.slice(1));
    const file = apps.sites.get(address.hostname.split(".", 1)[0] ?? "")?.get(address.pathname.slice(1));
    return file === undefined ? Promise.reject(new TypeError("gone")) : Promise.resolve(new Response(String(file)));
  });
  const host = await app.apps.host();
  await host.ready;
  const recordOf = async (id: string) => {
    const found = await app.sdk.miniapps.getbyid(id);
    if (!found) throw new Error(`${id} isn't registered`);
    return registeredRecord(found);
  };
  /** Puts a registration on the chain, or a change of one. */
  const register = (by: string, id: string, site: string, hash = "") => {
    const chronicle = new Chronicle(0, new Chance(`${id} ${site} ${hash}`));
    const about = { n: "Changed", s: apps.scopeOf(site), ts: "", d: "Changed", t: ["changed"] };
    const record = { s1: person(by).address, s2: hash, p: { s1: JSON.stringify(about), s2: id } };
    chronicle.add(person(by), "miniapp", record, 0);
    const { chain, records } = network.world;
    for (const act of chronicle.acts) records.file(act, chain.height);
    chain.mine();
    app.zsdk.miniapp.outdate();
  };
  return { ...page, host, asked, recordOf, register };
}

const TOOLBOX = "learn.toolbox";

test("an app stays installed until it is removed, whether its server answers or not", async () => {
  const first = await openHost({ as: "Nora Vance" });
  const record = await first.recordOf(TOOLBOX);
  expect((await first.host.get.application(TOOLBOX)).application.installed).toBe(false);
  const [one, other] = await Promise.all([first.host.install(record), first.host.install(record)]);
  expect(one).toBe(other);
  expect(first.asked.toSorted()).toEqual(["b_icon.png", "b_manifest.json", "b_manifest.json"]);
  first.close();
  const { sites } = first.network.hosts.apps;
  const files = sites.get("toolbox") ?? new Map<string, string>();
  sites.delete("toolbox");
  onTestFinished(() => void sites.set("toolbox", files));
  const { host } = await openHost({ as: "Nora Vance" });
  const { application } = await host.get.application(TOOLBOX);
  expect(application).toMatchObject({ installed: true, manifest: { name: "Toolbox" } });
  await host.remove(TOOLBOX);
  expect((await host.get.application(TOOLBOX)).application.installed).toBe(false);
});

test("an installed app opens though its server is slow, and closes when that names another author at last", async () => {
  const { app, host, network, recordOf } = await openHost({ as: "Nora Vance" });
  const { manifest } = await host.install(await recordOf(TOOLBOX));
  app.deviceStorage.removeItem(`res_ts_${TOOLBOX}_manifest`);
  let answer = (_: Response) => {};
  const asked = vi.fn<typeof fetch>(() => new Promise((resolve) => (answer = resolve)));
  const others = fetch;
  vi.stubGlobal("fetch", (...request: Parameters<typeof fetch>) =>
    typeof request[0] === "string" && request[0].endsWith("/b_manifest.json") ? asked(...request) : others(...request),
  );
  const opened = await Promise.all([host.get.application(TOOLBOX), host.get.application(TOOLBOX)]);
  expect(opened.map(({ application }) => application)).toMatchObject([{ manifest }, { manifest }]);
  expect(asked).toHaveBeenCalledOnce();
  const lost = new Promise((resolve) => host.on("lost", resolve));
  const file = String(network.hosts.apps.sites.get("toolbox")?.get("b_manifest.json"));
  answer(new Response(file.replace(manifest?.author ?? "", "PQpUwscjoUJvdndikAZtfFwU6SidPhzXHV")));
  expect(await lost).toMatchObject({ application: { id: TOOLBOX } });
});

test("registrations that harm are neither listed nor installed", async () => {
  const { app, host, person } = await openHost({ as: "Nora Vance" });
  const pest = person("Free Flour Daily").address;
  const registered = (await app.sdk.miniapps.getmany()).filter(({ address }) => address === pest);
  expect(registered.length).toBeGreaterThan(10);
  const results = await Promise.allSettled(registered.map((found) => host.install(registeredRecord(found))));
  expect(results.filter(({ status }) => status === "fulfilled")).toEqual([]);
  const listed = await host.get.applicationsSearch("address:" + pest);
  // Their sites are others', which only their manifests tell
  expect(listed.map(({ id }) => id).toSorted()).toEqual(["free.markup", "free.rights", "free.toolbox", "free.words"]);
  expect(JSON.stringify(await host.get.application("free.rights"))).not.toMatch(/grantedPermissions|cantdelete/);
});

test("an installed app keeps to its registration, and not to a new one with its id", async () => {
  const { host, recordOf, register } = await openHost({ as: "Jonas Pell" });
  const record = await recordOf(TOOLBOX);
  const installed = await host.install(record);
  host.givePermission(installed, "account");
  register("Free Flour Daily", TOOLBOX, "magpie");
  expect((await host.get.application(TOOLBOX)).application).toMatchObject({ installed: true, name: "Toolbox" });
  const [listed, ...others] = await host.get.applicationsSearch({ search: "name:oolbox", showAll: true });
  expect([listed?.name, others.map(({ id }) => id)]).toEqual(["Toolbox", ["free.toolbox"]]);
  // Its author has gone elsewhere
  register("Nora Vance", TOOLBOX, "duck", record.hash);
  expect((await host.get.application(TOOLBOX)).application).toMatchObject({ installed: false, name: "Changed" });
  expect(host.checkPermission(TOOLBOX, "account")).toBe(false);
});

test("two windows change what is stored without undoing each other", async () => {
  const first = await openHost({ as: "Jonas Pell" });
  const toolbox = await first.host.install(await first.recordOf(TOOLBOX));
  const second = await openHost({ as: "Jonas Pell" });
  const heard = vi.fn<(event: object) => void>();
  second.host.on("permissions:changed", heard);
  first.host.givePermission(toolbox, "account");
  const { key, oldValue, newValue } = { key: `apps_${first.app.user.address.value}`, oldValue: "{}", newValue: "{ }" };
  window.dispatchEvent(Object.assign(new Event("storage"), { key, oldValue, newValue }));
  expect(heard).toHaveBeenCalledWith({ application: TOOLBOX, permission: "account", state: "granted" });
  await second.host.install(await second.recordOf("learn.magpie"));
  const { deviceStorage } = second.app;
  const { getItem } = deviceStorage;
  const before = getItem(key);
  first.host.removePermission(toolbox, "account");
  // The second one can't see that yet, and looks at the manifest again
  const late = vi.spyOn(deviceStorage, "getItem").mockImplementation((one) => (one === key ? before : getItem(one)));
  deviceStorage.removeItem(`res_ts_${TOOLBOX}_manifest`);
  await second.host.get.application(TOOLBOX);
  late.mockRestore();
  await second.host.remove("learn.magpie");
  expect(second.host.checkPermission(TOOLBOX, "account", "forbid")).toBe(true);
});

test("among 500 apps one is found by a part of its name, a tag or its host, and authors find all of their own", async () => {
  const { app, host, network, person } = await openHost({ as: "Nora Vance" });
  network.hosts.apps.fill(500);
  network.world.chain.mine();
  const find = async (search: string) => (await host.get.applicationsSearch(search)).map(({ id }) => id);
  expect(await find("ough cl")).toEqual(["kitchen.doughclock"]);
  expect(await find("slowbr")).toEqual(["kitchen.doughclock"]);
  expect(await find("scope:doughcl")).toEqual(["kitchen.doughclock"]);
  const { address } = person("Nora Vance");
  const own = (await app.sdk.miniapps.getmany()).filter((one) => one.address === address);
  expect(own.length).toBeGreaterThan(3);
  expect(await host.get.applicationsSearch({ address })).toHaveLength(own.length);
  expect(await host.get.applicationsSearch({ search: "ough cl", tags: ["music"] })).toEqual([]);
});

test("the deployment's own apps are found by the site's search, and can't be removed", async () => {
  const { host } = await openHost();
  expect(host.get.forsearch()).toMatchObject([{ name: "Blocks", url: "application?id=app.tessarine.blockexplorer" }]);
  await expect(host.remove("app.tessarine.blockexplorer")).rejects.toThrow("cantdelete");
});

test("what Apple's store doesn't let in isn't found there either", async () => {
  const developapps = [{ id: "team.kettle", name: "Kettle", scope: "kettle.example" }];
  const open = async (ios: boolean) => {
    const { host } = await openHost({ configuration: { developapps, fromStore: true }, shell: { ios } });
    return host.get.applicationall("team.kettle").then(({ application }) => application.name, codeOf);
  };
  expect([await open(true), await open(false)]).toEqual(["missing:application", "Kettle"]);
});

test("authors add an app that only they can see, and their files are looked at afresh", async () => {
  const { app, host, network, person } = await openHost({ as: "Nora Vance" });
  const { apps } = network.hosts;
  const { address } = person("Nora Vance");
  const manifest = { id: "nora.oven", name: "Oven", description: "Warm", author: address, permissions: ["authFetch"] };
  const files = (text: string) => new Map([["b_manifest.json", text], ["b_icon.png", "picture"]]); // prettier-ignore
  apps.sites.set("oven", files(JSON.stringify(manifest)));
  const about = { name: "Oven", description: "Warm", tags: ["oven"], address };
  const record = { ...about, id: "nora.oven", scope: apps.scopeOf("oven"), tscope: "" };
  expect(await host.validateResources(record)).toMatchObject({ permissions: ["authFetch"], versiontxt: "" });
  await host.addAppToConfig(record);
  await expect(host.addAppToConfig(record)).rejects.toThrow("conflict:id_already_exists");
  expect(await host.get.applicationsSearch("")).toMatchObject([{ name: "Blocks" }, { status: "development" }]);
  for (const text of ["<html>", JSON.stringify({ ...manifest, more: "x".repeat(100 * 1024) })]) {
    apps.sites.set("oven", files(text));
    await expect(host.validateResources(record)).rejects.toThrow("import:manifest");
  }
  // Somebody else has the host by now, which comes out with the next look
  apps.sites.set("oven", files(JSON.stringify({ ...manifest, author: person("Jonas Pell").address })));
  expect((await host.get.application("nora.oven")).application.manifest).toBeDefined();
  app.deviceStorage.removeItem("res_ts_nora.oven_manifest");
  expect((await host.get.application("nora.oven")).application).toMatchObject({ installed: true });
  expect((await host.get.application("nora.oven")).application.manifest).toBeUndefined();
  await host.deleteApp(record);
  expect(app.deviceStorage.getItem("app_nora.oven")).toBeNull();
  expect(await host.get.application("nora.oven").catch(codeOf)).toBe("missing:application");
});

test("what an author has changed in the manifest counts as soon as it is saved", async () => {
  const { app, host, network, person } = await openHost({ as: "Nora Vance" });
  const { apps } = network.hosts;
  const about = { name: "Oven", description: "Warm", tags: ["oven"], address: person("Nora Vance").address };
  const record = { ...about, id: "nora.oven", scope: "", tscope: apps.scopeOf("oven") };
  const wish = (...permissions: string[]) => {
    const text = JSON.stringify({
      id: record.id,
      name: "Oven",
      description: "Warm",
      author: about.address,
      permissions,
    });
    apps.sites.set("oven", new Map([["b_manifest.json", text], ["b_icon.png", "picture"]])); // prettier-ignore
  };
  const wishes = async () => (await host.get.application(record.id)).application.manifest?.permissions;
  wish("account");
  await host.addAppToConfig(record);
  wish("account", "chat");
  await host.validateResources(record);
  await host.editAppInConfig(record);
  expect(await wishes()).toEqual(["account", "chat"]);
  wish("chat");
  app.deviceStorage.setItem("res_ts_nora.oven_manifest", "0");
  // Looking at the files, as the page does where an app keeps silent, keeps nothing
  await host.validateResources(record);
  expect(await wishes()).toEqual(["chat"]);
});

test("the host where an author works counts for them alone", async () => {
  const first = await openHost({ as: "Wren Okafor" });
  const { apps } = first.network.hosts;
  const manifest = { id: "wren.kiln", name: "Kiln", description: "Hot", author: first.person("Wren Okafor").address };
  apps.sites.set("kiln", new Map([["b_manifest.json", JSON.stringify(manifest)], ["b_icon.png", "picture"]])); // prettier-ignore
  apps.register("Wren Okafor", manifest.id, { n: "Kiln", s: "", ts: apps.scopeOf("kiln"), d: "Hot", t: ["hot"] });
  expect(await first.host.install(await first.recordOf(manifest.id))).toMatchObject({ installed: true });
  first.close();
  const { host, recordOf } = await openHost({ as: "Jonas Pell" });
  await expect(host.install(await recordOf(manifest.id))).rejects.toThrow("missing:scope");
});

test("what the deployment grants or withdraws reaches who has the app, and what they have forbidden stays so", async () => {
  const permissions = ["account", "chat", "geolocation", "zaddress"] as const;
  const visit = async (...grantedPermissions: string[]) => {
    const entry = { id: "team.kettle", name: "Kettle", scope: "kettle.example", install: true, grantedPermissions };
    const page = await openHost({ as: "Jonas Pell", configuration: { developapps: [entry] } });
    const granted = () => permissions.filter((one) => page.host.checkPermission("team.kettle", one));
    return { ...page, granted };
  };
  const first = await visit("account", "chat");
  expect(first.granted()).toEqual(["account", "chat"]);
  const manifest = { permissions } as unknown as Manifest;
  const { application } = await first.host.get.application("team.kettle");
  first.host.removePermission({ ...(application as InstalledApp), manifest }, "chat");
  first.host.givePermission({ ...(application as InstalledApp), manifest }, "zaddress");
  first.close();
  const second = await visit("chat", "geolocation");
  expect(second.granted()).toEqual(["geolocation", "zaddress"]);
});

test("a registration with thousands of tags has room for a few", () => {
  const tags = ["tea", "x".repeat(5000), ...Array.from({ length: 3000 }, (_, place) => `tag${place}`)];
  expect(readRecord({ tags }).tags).toEqual(["tea", ...Array.from({ length: 9 }, (_, place) => `tag${place}`)]);
});

test("links lead into an app by its whole host", async () => {
  const { app, host, network, recordOf } = await openHost({ as: "Jonas Pell" });
  await host.install(await recordOf(TOOLBOX));
  const site = network.hosts.apps.scopeOf("toolbox");
  const claim = (address: string) => host.get.applicationsSearchOld(address).map(({ id }) => id);
  expect(claim(`http://${site}/drawer?a=1`)).toEqual([TOOLBOX]);
  host.set.applicationExternalLink(site, TOOLBOX);
  expect(claim(`http://${site}.example.net/`)).toEqual([]);
  expect(claim(`http://example.net/http://${site}`)).toEqual([]);
  const own = `${app.options.address}${app.meta.publicPath}application?id=${TOOLBOX}&p=612f25633325613962`;
  expect(host.isApplicationLink(own)).toMatchObject({ id: TOOLBOX, path: "a/%c3%a9b" });
  expect(host.isApplicationLink(own.replace("id=", "x="))).toBeUndefined();
  expect(host.isApplicationLink(`https://elsewhere.example/application?id=${TOOLBOX}`)).toBeUndefined();
  await host.remove(TOOLBOX);
  expect(host.get.applicationExternalLink(site)).toBeUndefined();
});

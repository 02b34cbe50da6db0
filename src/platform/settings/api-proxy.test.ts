// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";

test("people list their own nodes for everybody, signed; a refusal keeps its code, and only a sign-in that isn't believed ends", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { nodes } = network.proxy.registry;
  const { sys } = app.sdk;
  const node = { host: "10.0.0.1", port: "38081", nodename: "Attic & cellar", rpcpwd: "tide" };
  expect(await sys.createproxy(node)).toMatchObject({ nodename: "Attic & cellar" });
  await sys.updateproxy({ host: node.host, nodename: "Cellar" });
  const { host, port } = node;
  expect([...nodes.values()]).toEqual([
    { owner: person("Nora Vance").address, node: { host, port, nodename: "Cellar" } },
  ]);
  await expect(sys.createproxy(node)).rejects.toMatchObject({ code: "nodethere" });
  await sys.revokeproxy(node);
  expect(nodes.size).toBe(0);

  network.proxy.faults.next("nodes.create", { status: 502 });
  await expect(sys.createproxy(node)).rejects.toMatchObject({ code: "proxy" });
  expect(app.user.getstate()).toBe(1);
  const { user } = app;
  const signature = user.signature.bind(user);
  user.signature = async () => ({ ...(await signature()), address: person("Wren Okafor").address });
  await expect(sys.createproxy(node)).rejects.toMatchObject({ code: "wrong token" });
  expect(app.user.getstate()).not.toBe(1);
});

test("without such a proxy nobody is asked, and the network counts as well", async () => {
  const { app } = await testApplication({ as: "Nora Vance", configuration: { apiproxy: undefined } });
  await expect(app.sdk.sys.revokeproxy({ host: "a" })).rejects.toMatchObject({ code: "proxy" });
  expect(app.errors.connection()).toBe(false);
});

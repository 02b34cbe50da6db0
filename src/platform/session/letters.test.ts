// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";

/** The fields in their order, and the words of the body. */
function read(letter: object = {}): { readonly fields: readonly string[]; readonly body: string } {
  const { body = "", ...fields } = letter as Readonly<Record<string, string>>;
  return { fields: Object.entries(fields).map(([name, value]) => `${name}=${value}`), body: decodeURIComponent(body) };
}

test("a letter says who has written it and what they were doing, and nothing in it is markup or a secret", async () => {
  const { app, network } = await testApplication();
  const { letters } = network.hosts;
  class Key {
    readonly secret = "1234";
  }
  const about = { template: "balance", parameters: { error: "iplimit", key: new Key(), run: () => {} } };
  await app.sdk.letters.send("common", { info: "<b>Help</b>", email: "n@example.com", address: "PNora", about });
  const json = '{"template":"balance","parameters":{"error":"iplimit"}}';
  const common = read(letters.received.at(-1));
  expect(common.fields).toEqual([
    "info=<b>Help</b>",
    "email=n@example.com",
    "address=PNora",
    `json=${json}`,
    "template=balance",
    "lang=en",
    "Action=ADDTOMAILLIST",
    "TemplateID=2002",
  ]);
  expect(common.body).toMatch(
    /^<p><a href="[^"]+\/authorn\?address=PNora">User \(PNora\)<\/a> contact support \(balance\)<\/p><p>Address: PNora<\/p>/,
  );
  expect(common.body).toContain("<p>Info: &lt;b&gt;Help&lt;/b&gt;</p><p>JSON: {&quot;template&quot;");

  await app.sdk.letters.send("common", { info: "", email: "", address: "", about: {} });
  expect(letters.received.at(-1)).toMatchObject({ template: "general", json: "{}" });

  const links = { link1: "", link2: "", link3: "https://films.example/anna" };
  await app.sdk.letters.send("videoblogger", { ...links, info: "Films", email: "a@example.com", address: "PAnna" });
  expect(read(letters.received.at(-1)).body.match(/Link: .*?<\/p>/g)).toEqual([
    'Link: <a href="https://films.example/anna">https://films.example/anna</a></p>',
  ]);
});

test("it is sent only when the server has said so, and never without what it is about", async () => {
  const { app, network } = await testApplication();
  const { letters } = network.hosts;
  const before = letters.received.length;
  const send = async () =>
    app.sdk.letters.send("aboutPost", { s3: "PAnna", i1: "Spam", s2: "1" }).then(
      () => "sent",
      ({ code }: { readonly code: string }) => code,
    );
  letters.faults.next("Shop/AJAXMain.aspx", { refuse: "full" });
  expect(await send()).toBe("refused");
  for (const fault of [{ lose: true }, { garbage: true }]) {
    letters.faults.next("Shop/AJAXMain.aspx", fault);
    expect(await send()).toBe("unclear");
  }
  await expect(app.sdk.letters.send("aboutPost", { s3: "PAnna", i1: "Spam", s2: "" })).rejects.toThrow("refused");
  expect(letters.received).toHaveLength(before);
  expect(await send()).toBe("sent");
});

// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { OwnLinks } from "../base/own-links";
import { Scope } from "../base/scope";
import { Links, siteOf, type LinkHost } from "./links";

const own = new OwnLinks({
  protocol: "corvella",
  host: "corvella.example",
  publicPath: "/app/",
  page: { protocol: "https:", host: "corvella.example" },
  shell: false,
});

test.each([
  ["https://corvella.example", "index"],
  ["https://corvella.example/app/?video=1", "index?video=1"],
  ["https://corvella.example/app/post?s=x#comments", "post?s=x"],
  ["https://corvella.example/app/#!post?s=x", "post?s=x"],
  ["?video=1", "?video=1"],
])("in the application %s is %s", (address, href) => {
  expect(new Links({ own } as unknown as LinkHost, () => false).inApp(address)).toBe(href);
});

test.each([
  ["post?s=x", "https://corvella.example/app/post?s=x&ref=nora"],
  ["index", "https://corvella.example/app/index?ref=nora"],
  ["corvella://post?s=x", "https://corvella.example/app/post?s=x&ref=nora"],
  ["elsewhere.example/page", "https://elsewhere.example/page"],
  ["https://elsewhere.example/page", "https://elsewhere.example/page"],
])("in the page that other sites show %s leads to %s", (href, address) => {
  const host = {
    own,
    shell: { kind: "web", plugins: {} },
    embedded: true,
    services: { options: { url: "corvella.example/app" }, ref: "nora" },
  } as unknown as LinkHost;
  const place = document.createElement("div");
  place.innerHTML = `<a href="${href}">A link</a>`;
  const scope = new Scope();
  const open = () => expect.unreachable("It has no room for pages");
  new Links(host, open).bind(place, scope, open);
  const link = place.querySelector("a");
  for (let time = 0; time < 2; time++) link?.dispatchEvent(new Event("pointerdown", { bubbles: true }));
  expect([link?.getAttribute("href"), link?.target]).toEqual([address, "_blank"]);
  // Strangers' links too: nobody asks there
  link?.setAttribute("donottrust", "");
  let isLeft: boolean | undefined;
  place.addEventListener("click", (event) => {
    isLeft = !event.defaultPrevented;
    event.preventDefault();
  });
  link?.click();
  expect(isLeft).toBe(true);
  scope.close();
});

test.each([
  ["https://corvella.example/app/index", "corvella.example/app", "https://corvella.example/app"],
  ["http://localhost:8080/app/index", "localhost/app", "http://localhost:8080/app"],
  ["https://corvella.example:8443/", "corvella.example", "https://corvella.example:8443"],
  // The phone's shell: its page has no address that others could open
  ["http://localhost/index", "corvella.example", "https://corvella.example"],
])("from %s others are led to the site %s at %s", (page, url, site) => {
  expect(siteOf({ url }, new URL(page))).toBe(site);
});

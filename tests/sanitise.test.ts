import { expect, test } from "vitest";
import { openPage } from "./browser";
import type { SanitisePage } from "./pages/sanitise";

type SanitiserWindow = Window & SanitisePage;

const HOSTILE = [
  `<img src=x onerror="hit()">`,
  `<svg><script>hit()</script><a xlink:href="javascript:hit()"><text>x</text></a></svg>`,
  `<a href="java\nscript:hit()" onclick="hit()">x</a><a href="data:text/html,<script>hit()</script>">y</a>`,
  `<scr<script></script>ipt>hit()</script>`,
  `<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=x onerror=hit()&gt;">`,
  `<noscript><p title="</noscript><img src=x onerror=hit()>">`,
  `<xmp><p title="</xmp><img src=x onerror=hit()>"></xmp><iframe srcdoc="<script>parent.hit()</script>"></iframe>`,
  `<form><input name=attributes><math><mtext></form><form><mglyph><svg><mtext><style><path id="</style><img onerror=hit() src=x>">`,
  `<textarea><img title="</textarea><img src=x onerror=hit()>"></textarea><plaintext><img src=x onerror=hit()>`,
];

test("nothing from a stranger runs, loads or takes over the page", async () => {
  const page = await openPage("sanitise");
  const found = await page.evaluate(async (texts) => {
    const { clean, clear } = window as unknown as SanitiserWindow;
    let hits = 0;
    Object.assign(window, { hit: () => hits++ });
    const here = document.querySelector("#here")!;
    const left = new Set<string>();
    for (const text of texts) {
      for (const html of [clean(text), clear(text)]) {
        here.innerHTML = html;
        for (const link of here.querySelectorAll("a")) link.click();
        for (const element of here.querySelectorAll("*"))
          for (const name of [element.localName, ...element.getAttributeNames()]) left.add(name);
      }
    }
    await new Promise((resolve) => setTimeout(resolve, 200));
    return { hits, left: [...left].toSorted() };
  }, HOSTILE);
  expect(found.hits).toBe(0);
  expect(found.left.filter((name) => !["a", "p", "table", "tbody"].includes(name))).toEqual([]);
});

test("formatted text and links stay, and lists of elements are kept to", async () => {
  const page = await openPage("sanitise");
  const results = await page.evaluate(() => {
    const { clean, clear, plain } = window as unknown as SanitiserWindow;
    const link = `<a href="corvella://post?s=1" cordovalink="_system" donottrust="true">x</a>`;
    return {
      kept: clean(`<p class="dialog" id="a">Tom &amp; <b>Jerry</b></p>${link}<img src="https://x.example/a.png">`),
      styled: clean(
        `<i style="color: red; position: fixed; background-image: url(https://x.example)">a</i><b style="color:red">b</b>`,
        {
          i: ["style"],
          b: [],
        },
      ),
      clear: clear(`1 < 2 <b>bold</b><script>code</script> &lt;i&gt; &amp; "`),
      again: clear(clear(`&lt;i&gt;<b> & </b>`)),
      untouched: clear("Tom & Jerry > all"),
      plain: plain(" <b>Tom</b> &amp; &lt;i&gt;&hellip;"),
      empty: clean(""),
    };
  });
  expect(results).toEqual({
    kept: `<p>Tom &amp; <b>Jerry</b></p><a href="corvella://post?s=1" cordovalink="_system" donottrust="true">x</a>`,
    styled: `<i style="color: red">a</i><b>b</b>`,
    clear: `1 &lt; 2 boldcode &lt;i&gt; &amp; "`,
    again: "&lt;i&gt; &amp; ",
    untouched: "Tom & Jerry > all",
    plain: " Tom & <i>…",
    empty: "",
  });
});

test("a text of nothing but tags doesn't stop the page", async () => {
  const page = await openPage("sanitise");
  const clean = await page.evaluate(() => {
    const { clean: read } = window as unknown as SanitiserWindow;
    return [read(`${"<b>".repeat(39_000)}Tom &amp; Jerry`), read(`${"<br>".repeat(3000)}&lt;img src=x onerror=hit()>`)];
  });
  expect(clean).toEqual(["Tom &amp; Jerry", "&lt;img src=x onerror=hit()&gt;"]);
});

test("a broken part of an article leaves the others readable", async () => {
  const page = await openPage("sanitise");
  const depth = 9000;
  const items = `${'[{"content":"x","items":'.repeat(depth)}[]${"}]".repeat(depth)}`;
  const blocks = [
    `{"type":"header","data":{"text":"Lead","level":{"toString":1}}}`,
    `{"type":"list","data":{"style":"ordered","items":${items}}}`,
    `null`,
    `{"type":"list","data":{"style":"ordered","items":[{"content":"tin","items":["zinc"]}]}}`,
    `{"type":"embed","data":{"service":"youtube","embed":"https://www.youtube.com/embed/aqz-KE-bpKQ?start=3"}}`,
  ];
  const words = await page.evaluate(
    (message) => (window as unknown as SanitiserWindow).article(message),
    `{"blocks":[${blocks.join()}]}`,
  );
  expect(words).toBe("Lead(unknown)(unknown)tinzinchttps://youtu.be/aqz-KE-bpKQ");
});

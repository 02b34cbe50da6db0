/**
 * What a network also holds: markup, broken records, links that are none, and people who want your coins. Each screen has
 * to live with them.
 */

interface Odd {
  readonly tag?: "article";
  /** Names of our own, or addresses as they were sent. Some clients send a single one without its list, and a single tag. */
  readonly pictures?: readonly string[] | string;
  readonly c?: string;
  readonly m?: string;
  readonly u?: string;
  readonly t: readonly string[] | string;
  readonly s?: Readonly<Record<string, unknown>>;
}

/** All in English, newest first. */
export const odd: readonly Odd[] = [
  {
    c: "Homework for my web class",
    m: 'Today we write our first tag. <b>This is bold</b>, <i>this leans</i>, and <script>document.body.innerHTML = "Class dismissed"</script> does nothing at all in here. Does it?',
    t: ["webclass"],
  },
  {
    m: 'A pupil in the second row asked what happens with <img src="x" onerror="alert(\'boo\')">. Nothing happens. He is disappointed and safe.',
    t: ["webclass"],
  },
  {
    c: "My nephew made me a link",
    m: "He is eleven and he giggled the whole time. I would not press it.",
    u: "javascript:alert(document.domain)",
    t: ["funny"],
  },
  {
    m: `The cat has written her memoirs, chapter one: ${"ghjk".repeat(90)}. Chapter two is about the printer.`,
    t: ["animals", "funny"],
  },
  {
    c: "Shop sign, please check",
    m: "100% wool, 50%off, %41 quality & <3 %E0%A4%A",
    t: ["funny"],
  },
  {
    m: "Found a setting. \u202EEverything after this is written backwards.\u202C Lost the setting.",
    t: ["funny"],
  },
  { pictures: "lemons", t: "nowords" },
  {
    c: "Everything on my shelf",
    m: "They allow ten pictures, so there are ten pictures.",
    pictures: ["bowls", "vases", "clock", "radio", "books", "jars", "tea", "loaf", "raven", "gears"],
    t: ["smalljoys"],
  },
  {
    m: "A poem about my stairs\n\n\n\n\nup\n\n\n\n\n\nup\n\n\n\n\n\nup\n\n\n\n\n\nI have forgotten what I came for",
    t: ["storytime"],
  },
  {
    m: "The printer at work is haunted. It said: h̷̢̛e̴̡͝l̸͉̀l̵̙̈́o̶̹͝. I said hello back. It is important to be polite.",
    t: ["funny"],
  },
  {
    c: "**Minutes** of the _garden_ society",
    m: "# Present\n- me\n- the robin\n\n[Next meeting](javascript:void(0)) when it stops raining.",
    t: ["garden"],
  },
  {
    c: "Testing my new signature",
    m: 'Kind regards, "><svg onload=alert(1)> Junior',
    t: ["webclass", '"><svg onload=alert(1)>'],
    pictures: ["javascript:alert(1)", "https://elsewhere.example/counter.gif"],
  },
  {
    c: "An article that broke on the way",
    m: '{"blocks":[{"type":"paragr',
    s: { v: "a", version: 2 },
    t: ["storytime"],
  },
  { m: "👩‍👩‍👧‍👦🚲🥖🌧️👨🏿‍🍳🧶🦔 and that was my Saturday.", t: ["smalljoys"] },
];

/** Nuisances. Whoever rates one of their posts gives it one star. */
export const pests: readonly { readonly name: string; readonly posts: readonly string[] }[] = [
  {
    name: "Free Flour Daily",
    posts: [
      "CONGRATULATIONS!!! You are the one millionth person to eat bread today. Send me your spoon size to claim your prize.",
      "Bakers hate him! Local man discovers water.",
      "Last chance!!! Flour is running out at the END OF FLOUR.",
    ],
  },
  {
    name: "Dr Quick Sourdough",
    posts: [
      "Sourdough in FOUR SECONDS. The secret is not telling you.",
      "I was tired and had no starter. Now I have eleven and they have me. Ask me how.",
      "This one weird lid.",
    ],
  },
  {
    name: "Coins While You Nap",
    posts: [
      "I doubled my beans in one week. (They were standing in front of a mirror.)",
      "Earn 4,000 a day from home by standing near a lamp. No lamp needed.",
      "Your bicycle has been SELECTED.",
    ],
  },
];

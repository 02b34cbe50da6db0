/** The terms of use. */
import { markup } from "../../../base/safe-html";
import type { LongText } from "../../documents";

declare module "../../documents" {
  interface Documents {
    /**
     * Taken from the constant below, so the entry has exactly the fields that the function
     * returns, here `title` and `text`.
     */
    readonly terms: ReturnType<typeof terms>;
  }
}

/**
 * The function takes two values: `name`, which is put in wherever the program is mentioned, and
 * `support`, which decides how the last section ends. With a `support` value the section closes
 * with a mail link that uses it both as target and as visible text. If it is empty or undefined,
 * the conditional gives "" and the whole "Questions:" sentence goes, so no link without an address
 * is left behind. The link has its own `markup` call inside the outer one, so it is passed on as
 * markup and not as a plain string. Section numbers are typed into the headings: a section put in
 * the middle means renumbering those after it. The twelve words and the age of 13 are fixed prose
 * too.
 */
const terms = (({ name, support }) => ({
  title: "Terms of use",
  text: markup`
  <p>
    ${name} is a program with which you read and write on Tessarine, a network that belongs to nobody. By using ${name}
    you agree to these terms.
  </p>

  <h2>1. Your words are your key</h2>
  <p>
    Twelve words open your account. They are made on your device and are never sent to us. We can neither bring them
    back nor change them, and we can’t open, close or move your account for you. Keep them safe and show them to nobody.
  </p>

  <h2>2. What you write stays</h2>
  <p>
    Posts, comments, ratings and payments are written to a public chain that is kept by many people. You can hide or
    change what you have posted, but copies of it may remain there for good. Write nothing that has to be taken back.
  </p>

  <h2>3. What you may publish</h2>
  <p>
    You are responsible for what you publish. It must be yours to publish, and it must be allowed by the law where you
    live. Material that abuses or sexualises children, calls for violence, sells what is forbidden or gives away other
    people’s private data has no place here.
  </p>

  <h2>4. Reports and blocks</h2>
  <p>
    Everybody can report a post, a comment or an account. What breaks these rules can be hidden by ${name}, by the
    servers that it talks to and by a jury of its users, and an account can lose its right to write. You can block
    anybody whom you don’t want to read.
  </p>

  <h2>5. Coins</h2>
  <p>
    ZELT is the network’s own coin. Its price changes and may fall to nothing. Payments can’t be undone: look at the
    address and the amount before you send. The first coins of a new account are a gift for its first posts.
  </p>

  <h2>6. Age</h2>
  <p>You have to be at least 13 years old, or older where your country’s law says so.</p>

  <h2>7. No warranty</h2>
  <p>
    ${name} is free and comes as it is. We don’t promise that it is always there or free of mistakes, and as far as the
    law allows we don’t answer for lost keys, coins, texts or profits.
  </p>

  <h2>8. Changes</h2>
  <p>
    These terms can change with a new version of ${name}. Whoever goes on using it agrees to the new ones.
    ${support ? markup`Questions: <a href="mailto:${support}">${support}</a>.` : ""}
  </p>
`,
})) satisfies LongText<object>;

export default terms;

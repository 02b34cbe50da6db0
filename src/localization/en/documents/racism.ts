/** What is done against hatred. */
import { markup } from "../../../base/safe-html";
import type { LongText } from "../../documents";

/**
 * The path has to keep resolving to the module that declares `Documents`, because this block
 * merges into that interface and doesn't start a new one.
 */
declare module "../../documents" {
  interface Documents {
    /**
     * The entry's type is read off the function below. A field added to or renamed in the returned
     * object changes `Documents` at once, with no second place to edit.
     */
    readonly racism: ReturnType<typeof racism>;
  }
}

/**
 * `satisfies` checks the function against `LongText` and gives its parameters their types, but
 * keeps the inferred return type for the entry above. An annotation with `Documents["racism"]`
 * would refer to itself, since that entry is computed from this constant. The menu label is
 * fetched with `e("reportpost")`, not typed into the sentence. The -12 is plain prose and follows
 * no setting.
 */
const racism = (({ name }, e) => ({
  title: "Is there room for hatred here?",
  text: markup`
  <p>
    No. You can say what you think on ${name}, also what others don’t like to hear. Threatening people, or calling for
    violence against them because of where they come from, what they believe or whom they love, isn’t an opinion.
  </p>
  <h2>What you can do</h2>
  <ul>
    <li>Report it: open the post’s menu and choose “${e("reportpost")}”. The makers of ${name} look at it.</li>
    <li>Block whoever writes it. You won’t see them any more, and they can’t comment on your posts.</li>
    <li>Don’t answer in anger. Attention is what such posts are written for.</li>
  </ul>
  <h2>What happens then</h2>
  <p>
    Moderators can put a report before a jury. If it agrees, the post is no longer shown. An account that a jury has
    blocked, or whose reputation falls to -12, can’t write any more.
  </p>
  <h2>What nobody can do</h2>
  <p>
    No one can delete a post from every copy of the network. So what is hidden here may be found elsewhere. If somebody
    threatens you, keep a picture of it and go to the police.
  </p>
`,
})) satisfies LongText<object>;

export default racism;

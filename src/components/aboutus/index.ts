/** Old links lead here. There is nothing to say that the other pages don't. */
import { nModule } from "../../frame/module";
import { html } from "../../ui/html";

export default nModule("aboutus", {
  create: () => ({ getdata: () => ({}) }),
  // The page is empty. People who hear it learn by this heading where they are
  index: ({ e }) => html`<h1 class="visually-hidden">${e("aboutus")}</h1>`,
});

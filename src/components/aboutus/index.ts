/** Old links lead here. There is nothing to say that the other pages don't. */
import { nModule } from "../../frame/module";
import { html } from "../../ui/html";

export default nModule("aboutus", {
  create: () => ({ getdata: () => ({}) }),
  // Who can't see that it is empty hears where they are
  index: ({ e }) => html`<h1 class="visually-hidden">${e("aboutus")}</h1>`,
});

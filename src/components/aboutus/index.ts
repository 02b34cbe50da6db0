/** Old links lead here. There is nothing to say that the other pages don't. */
import { nModule } from "../../frame/module";
import { html } from "../../ui/html";

export default nModule("aboutus", { create: () => ({ getdata: () => ({}) }), index: () => html`` });

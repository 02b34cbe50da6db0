/** The menu is on the site. */
import { nModule } from "../../../../frame/module";
import { html } from "../../../../ui/html";

export default nModule("menu", { create: () => ({ getdata: () => ({}) }), index: () => html`` });

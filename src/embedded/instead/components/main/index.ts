/** The home screen is on the site. */
import { nModule } from "../../../../frame/module";
import { html } from "../../../../ui/html";

export default nModule("main", { create: () => ({ getdata: () => ({}) }), index: () => html`` });

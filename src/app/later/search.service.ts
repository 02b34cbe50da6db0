/** Nothing can be searched yet. */
import type { PostSearch } from "../../platform/feeds/neighbours";
import { missing } from "./answers";

export default class implements PostSearch {
  readonly posts = missing;
}

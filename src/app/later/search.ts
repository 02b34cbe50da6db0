import type { PostSearch } from "../../platform/feeds/neighbours";
import { missing } from "./answers";

export const laterSearch: PostSearch = { posts: missing };

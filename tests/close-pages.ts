/** Runs anew for each file of browser tests, while everything else that they import stays for the next file. */
import { afterEach } from "vitest";
import { closePages } from "./browser";

afterEach(closePages);

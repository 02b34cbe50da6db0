import { expect, test } from "vitest";
import type { User } from "../identity/user";
import { proxySigner } from "./sign-in";

test("a proxy gets no signature that opens another door", () => {
  const signature = (context = "") => context;
  const signer = proxySigner(() => ({ signature }) as unknown as User);
  for (const context of ["", "k3vT0a9Qx1LmZ8rB", "text/with/parts"]) expect(signer.signature(context)).toBe(context);
  for (const context of [
    "peertube",
    "auth:site.example",
    "app.example.org",
    "hello/app.example.org",
    "a\nb/App.example.org",
  ])
    expect(() => signer.signature(context)).toThrow("context");
});

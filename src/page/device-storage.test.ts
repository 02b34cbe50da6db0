import { expect, test } from "vitest";
import { openDeviceStorage } from "./device-storage";

test("what doesn't fit lives on in its window until another one stores something newer", () => {
  const place = new Map([["key", "old"]]);
  let isFull = true;
  const open = () =>
    openDeviceStorage(
      () =>
        ({
          getItem: (key: string) => place.get(key) ?? null,
          setItem(key: string, text: string) {
            if (isFull) throw new Error("QuotaExceededError");
            place.set(key, text);
          },
        }) as unknown as Storage,
    );
  const [one, other] = [open(), open()];
  expect([one.setItem("key", "own"), one.getItem("key"), other.getItem("key")]).toEqual([false, "own", "old"]);
  isFull = false;
  expect([other.setItem("key", "newer"), one.getItem("key")]).toEqual([true, "newer"]);
});

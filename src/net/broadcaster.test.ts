import { expect, onTestFinished, test, vi } from "vitest";
import { Broadcaster } from "./broadcaster";

test("messages reach everybody but their speaker; questions get the first answer to them alone", async () => {
  const report = vi.fn();
  vi.stubGlobal("reportError", report);
  onTestFinished(() => void vi.unstubAllGlobals());
  const name = crypto.randomUUID();
  const [page, other, worker] = [new Broadcaster(name), new Broadcaster(name), new Broadcaster(name)];
  const heard: string[] = [];
  const hear = (who: string) => (data: unknown) => void heard.push(`${who} ${String(data)}`);
  expect([page.on("news", hear("first")), page.on("news", hear("second"))]).toEqual([0, 1]);
  page.remove("news", 0);
  expect(page.on("news", hear("third"))).toBe(2);
  page.once("news", hear("once"));
  worker.on("news", hear("worker"));
  worker.send("news", 1);
  worker.send("news", 2);
  await expect.poll(() => heard).toEqual(["second 1", "third 1", "once 1", "second 2", "third 2"]);

  page.handle("double", async (data) => {
    if (data === 0) throw new Error("Nothing to double");
    return Number(data) * 2;
  });
  other.handleOnce("double", (data) => Number(data) * 2);
  const answers = await Promise.all([3, 4, 5].map((value) => worker.invoke("double", value)));
  expect(answers).toEqual([6, 8, 10]);
  const silent = new Promise((resolve) => setTimeout(resolve, 50, "no answer"));
  expect(await Promise.race([worker.invoke("double", 0), silent])).toBe("no answer");
  expect(report).toHaveBeenCalledOnce();

  page.removeAllNamed("news");
  worker.send("news", 3);
  page.on("end", hear("end"));
  worker.send("end", 4);
  await expect.poll(() => heard.slice(5)).toEqual(["end 4"]);
});

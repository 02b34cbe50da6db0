import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import type { Wnd } from "../ui/widgets";
import type { LoadRecord, Opened } from "./load-record";
import { SmallVideoWindow } from "./picture-in-picture";

const pipvideo = vi.fn<(postId: string, options: { startTime: number }) => void>();
const playingvideo = vi.fn<() => void>();
let asked: { record: LoadRecord; arrive: () => Opened }[];
let closed: Opened[];
let small: SmallVideoWindow;

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  asked = [];
  closed = [];
  const load = (record: LoadRecord) =>
    new Promise<Opened>((resolve) => {
      const arrive = () => {
        const container: { close: Wnd["close"] } = { close: () => {} };
        const close = () => {
          container.close = undefined;
          closed.push(opened);
        };
        const opened: Opened = { id: "post", container: container as Wnd, handle: undefined, close };
        resolve(opened);
        return opened;
      };
      asked.push({ record, arrive });
    });
  small = new SmallVideoWindow({ playing: { playingvideo }, load, pipvideo }, new Scope());
});
afterEach(() => {
  vi.useRealTimers();
});

test("a video moves from where it was, and its old player keeps quiet for a while", () => {
  const player = { playing: true, pause: () => {}, getPosition: () => 42 };
  const order: string[] = [];
  playingvideo.mockImplementationOnce(() => order.push("nothing plays"));
  small.actions.requestpip("post1", player, () => order.push("view closed"));
  expect(order).toEqual(["nothing plays", "view closed"]);
  vi.advanceTimersByTime(300);
  expect(pipvideo).toHaveBeenCalledWith("post1", { startTime: 42 });
  vi.advanceTimersByTime(1600);
  expect([small.actions.piprequested(player), small.actions.piprequested({ ...player })]).toEqual([true, false]);
  vi.advanceTimersByTime(100);
  expect(small.actions.piprequested(player)).toBe(false);
});

test("there is one small window at most, also when the first arrives late", async () => {
  const first = small.actions.pipwindow({ id: "post", essenseData: { share: "1" } });
  const second = small.actions.pipwindow({ id: "post", essenseData: { share: "2" } });
  const [late, wanted] = [asked[0]?.arrive(), asked[1]?.arrive()];
  await Promise.all([first, second]);
  expect(closed).toEqual([late]);
  expect(small.opened).toBe(wanted);

  const { record } = asked[1] ?? {};
  expect(record).toMatchObject({ pip: true, inWnd: true, independent: true, open: true, history: false });
  expect(record?.essenseData).toEqual({ share: "2", eid: record?.eid });

  await small.actions.pipwindow(undefined);
  expect(closed).toEqual([late, wanted]);
  expect([small.opened, asked.length]).toEqual([undefined, 2]);
});

test("a window that the person closed is forgotten", async () => {
  const opening = small.actions.pipwindow({ href: "post?s=1" });
  const opened = asked[0]?.arrive();
  await opening;
  opened?.close();
  expect(small.opened).toBeUndefined();
  small.actions.closepip();
  expect(closed).toHaveLength(1);
});

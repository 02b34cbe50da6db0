/** What begins with each account once the page has nothing better to do. */
import type { LaterService } from "../platform/session/start-up";

const FILES = import.meta.glob<LaterService>("./account/later/*.ts", { eager: true, import: "default" });

export const laterServices = Object.values(FILES);

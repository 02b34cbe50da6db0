/** The services that the frame's screens ask. */
import type * as whole from "../../../app/service-files";
import { CodedError } from "../../../base/coded-error";

type ServiceClass = new (app: Parameters<typeof whole.loadService>[1]) => Awaited<ReturnType<typeof whole.loadService>>;

const FILES = import.meta.glob<ServiceClass>(
  ["../../../platform/posts/comments.service.ts", "../../../platform/money/transactions.service.ts"],
  { import: "default" },
);

export const loadService: typeof whole.loadService = async (name, app) => {
  const [, load] = Object.entries(FILES).find(([path]) => path.endsWith(`/${name}.service.ts`)) ?? [];
  if (!load) throw new CodedError("notbuilt");
  const Service = await load();
  return new Service(app);
};

/** Where the code of services lies that comes with their first call. Loaded with the first of them, so that the start doesn't grow with their number. */
import { CodedError } from "../base/coded-error";
import type { Application } from "../frame/application";

type ServiceClass = new (app: Application) => Readonly<Record<string, () => Promise<unknown>>>;

const FILES = import.meta.glob<ServiceClass>("../**/*.service.ts", { import: "default" });

/** A service is named by its file. */
export async function loadService(name: string, app: Application): Promise<InstanceType<ServiceClass>> {
  const [, load] = Object.entries(FILES).find(([path]) => path.endsWith(`/${name}.service.ts`)) ?? [];
  if (!load) throw new CodedError("notbuilt");
  const Service = await load();
  return new Service(app);
}

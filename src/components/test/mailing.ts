/** Tells the makers who wants their news by email, and who has brought that person here. */
import type { Application } from "../../frame/application";

export async function saveEmail({ meta, ref, sdk, zsdk }: Application, email: string): Promise<void> {
  if (!meta.letters) return;
  if (ref) await sdk.users.get([ref], true).catch(() => undefined);
  const { name = "" } = (ref && zsdk.userInfo.get(ref)) || {};
  await sdk.letters.send("news", { email, from: document.referrer, referrer: { name, address: ref ?? "" } });
}

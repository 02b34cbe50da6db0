/**
 * Settings that are forms of their own: a certificate, the service for push messages, Tor's bridges. What was filled in
 * isn't sent before somebody saves it.
 */
import type { SettingsChange } from "../../../net/wire/administration";
import { file } from "../../../ui/forms/other-fields";
import { line, secret, text } from "../../../ui/forms/text-fields";
import { SERVER } from "../captions";
import type { PanelHost } from "../panel";
import { bridgesIn, isBridge } from "./bridges";

type Host = Pick<PanelHost, "orders" | "screen">;

export async function askForCertificate({ orders }: Host): Promise<SettingsChange["ssl"]> {
  const ending = { placeholder: SERVER.certificateEnding, endings: ["pem"] };
  const filled = await orders.fill({
    header: SERVER.certificateForm,
    fields: () => ({
      cert: file({ label: SERVER.certificate, ...ending }),
      key: file({ label: SERVER.certificateKey, ...ending }),
      passphrase: secret({ label: SERVER.password, placeholder: SERVER.certificatePassword, required: true }),
    }),
    check: ({ cert, key, passphrase }) => (cert && key && passphrase ? undefined : SERVER.allFiles),
  });
  if (!filled?.cert || !filled.key) return undefined;
  return { cert: filled.cert.data, key: filled.key.data, passphrase: filled.passphrase, name: filled.cert.name };
}

export async function askForFirebase({ orders }: Host, present: string): Promise<SettingsChange["firebase"]> {
  const filled = await orders.fill({
    header: SERVER.firebaseForm,
    fields: () => ({
      key: file({ label: SERVER.firebaseFile, placeholder: SERVER.firebaseEnding, endings: ["json"] }),
      id: line({ label: SERVER.firebaseId, placeholder: SERVER.firebaseId, value: present, required: true }),
    }),
  });
  return filled && { ...(filled.key && { key: filled.key.data }), id: filled.id };
}

/** Asks for Tor's bridges. `false`: the server shall use none. */
export async function askForBridges(
  { orders, screen: { widgets } }: Host,
  present: readonly string[],
): Promise<SettingsChange["customObfs4"]> {
  const filled = await orders.fill({
    header: SERVER.bridgesForm,
    fields: () => ({
      bridges: text({ label: SERVER.bridgesList, placeholder: SERVER.bridgesSyntax, value: present.join("\n") }),
    }),
    check({ bridges }) {
      if (bridges === "") return undefined;
      const lines = bridgesIn(bridges);
      const wrong = lines.find((one) => !isBridge(one));
      if (wrong !== undefined) return SERVER.bridgeWrong(wrong);
      return lines.length > 0 ? undefined : SERVER.noBridges;
    },
  });
  if (!filled) return undefined;
  if (filled.bridges !== "") return bridgesIn(filled.bridges);
  widgets.sitemessage(SERVER.bridgesUnloaded);
  return false;
}

/** What can be set of the proxy server and the node on this computer. */
import type { LabelKey } from "../../localization/texts";

export type Served = "proxy" | "node";

export interface Described {
  readonly label: LabelKey;
  readonly id: string;
  readonly type: "BOOLEAN" | "NUMBER" | "STRING" | "PASSWORD" | "UPLOAD" | "FILE_SELECT" | "BUTTON" | "LABEL";
  readonly value: unknown;
  /** Where the value stands in the settings. */
  readonly dbId: string;
  /** On a button. */
  readonly text?: LabelKey;
}

interface Group {
  readonly label: LabelKey;
  readonly keys: readonly string[];
}

export const PARAMETERS = {
  proxy: {
    server: { label: "e13302", id: "server", type: "BOOLEAN", value: false, dbId: "server" },
    serverPortHttps: { label: "e13303", id: "serverPortHttps", type: "NUMBER", value: "", dbId: "ports.https" },
    serverPortWss: { label: "e13304", id: "serverPortWss", type: "NUMBER", value: "", dbId: "ports.wss" },
    serverSslKeyUpload: { label: "e13305", id: "serverSslKeyUpload", type: "UPLOAD", value: "", dbId: "ssl.key" },
    serverSslCertUpload: { label: "e13306", id: "serverSslCertUpload", type: "UPLOAD", value: "", dbId: "ssl.cert" },
    serverSslPassphrase: {
      label: "e13307",
      id: "serverSslPassphrase",
      type: "PASSWORD",
      value: "",
      dbId: "ssl.passphrase",
    },
    serverFirebaseAdminSDK: { label: "e13308", id: "serverFirebaseAdminSDK", type: "UPLOAD", value: "", dbId: "fbk" },
    tessarineAuthTransactionRizer: {
      label: "e13309",
      id: "tessarineAuthTransactionRizer",
      type: "STRING",
      value: "",
      dbId: "refkey",
    },
    captchaEnable: { label: "e13310", id: "captchaEnable", type: "BOOLEAN", value: true, dbId: "captcha" },
    iplimiterEnable: { label: "e13311", id: "iplimiterEnable", type: "BOOLEAN", value: true, dbId: "iplimiter" },
  },
  node: {
    Enable: { label: "e13316", id: "Enable", type: "BOOLEAN", value: false, dbId: "Enable" },
    BinPath: { label: "e13317", id: "binPath", type: "FILE_SELECT", value: "", dbId: "BinPath" },
    ConfPath: { label: "e13318", id: "confPath", type: "FILE_SELECT", value: "", dbId: "ConfPath" },
    DataPath: { label: "e13319", id: "dataPath", type: "FILE_SELECT", value: "", dbId: "DataPath" },
    SetPrivateKey: {
      label: "e13320",
      id: "setPrivateKey",
      type: "BUTTON",
      text: "e13321",
      value: "#link_to_wallets",
      dbId: "SetPrivateKey",
    },
    state: { label: "e13322", id: "state", type: "LABEL", value: "", dbId: "control.state" },
    addresses: { label: "e13323", id: "addresses", type: "LABEL", value: "", dbId: "control.addresses" },
    lastBlock: { label: "e13324", id: "lastBlock", type: "LABEL", value: "-", dbId: "control.lastBlock" },
  },
} satisfies Readonly<Record<Served, Readonly<Record<string, Described>>>>;

export const GROUPS: Readonly<Record<Served, readonly Group[]>> = {
  proxy: [
    {
      label: "e13312",
      keys: [
        "server",
        "serverPortHttps",
        "serverPortWss",
        "serverSslKeyUpload",
        "serverSslCertUpload",
        "serverSslPassphrase",
      ],
    },
    { label: "e13314", keys: ["serverFirebaseAdminSDK"] },
    { label: "e13315", keys: ["tessarineAuthTransactionRizer", "captchaEnable", "iplimiterEnable"] },
  ],
  node: [
    { label: "control", keys: ["state", "lastBlock", "addresses"] },
    { label: "setup", keys: ["Enable", "DataPath", "SetPrivateKey"] },
  ],
};

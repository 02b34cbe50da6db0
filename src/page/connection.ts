export type ConnectionFlag = "node" | "proxy" | "proxymain" | "offline";
export interface Connection {
  readonly state: Readonly<Partial<Record<ConnectionFlag, true>>>;
  readonly clbks: Map<string, (state: Connection["state"]) => void>;
  connection(): boolean;
  connectionRs(): boolean;
  clear(): void;
}

export interface Logger {
  info(record: { actionId: string; actionSubType?: string; actionValue?: unknown; active?: boolean }): void;
  error(record: Readonly<Record<string, unknown>>): void;
}

export interface ModuleSettings {
  get(name: string): Readonly<Record<string, unknown>>;
  get(name: string, item: string): unknown;
  set(name: string, item: string, value: unknown): void;
  delete(name: string, item: string): void;
  clear(): void;
}

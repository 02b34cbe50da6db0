export type BarMode = "theme" | "topfade" | "gallery" | "fullscreen" | "sheet";
export interface StatusBar {
  push(layer: string, mode: BarMode): void;
  pop(layer: string): void;
  set(layer: string, mode: BarMode | undefined): void;
  apply(force?: boolean): void;
  restore(): void;
}

import type { LoadRecord } from "./load-record";
export interface Player {
  readonly player_id?: string;
  readonly playing: boolean;
  pause(): void;
  getPosition?(): number;
  readonly duration?: number;
}
export interface PictureInPicture {
  /** Registers the one video that plays; the one before is paused. */
  playingvideo(player: Player | undefined, reporting?: Player): void;
  requestpip(postId: string, player: Player, before?: () => void): void;
  piprequested(player: Player): boolean;
  pipwindow(record: LoadRecord | undefined): Promise<void>;
  closepip(): void;
}

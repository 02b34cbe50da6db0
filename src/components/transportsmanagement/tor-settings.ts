/** How Tor can be set, in the words of proxies and in those of the phone's Tor. */
import type { TorMode } from "../../net/wire/administration";
import type { ShellPlugins } from "../../page/shell";

export interface TorSettings {
  readonly torenabled3: TorMode;
  /** A bridge for where Tor's own addresses are blocked. */
  readonly useSnowFlake2: boolean;
}

type Runner = NonNullable<ShellPlugins["tor"]>;

/** The phone's settings. If nobody has set Tor, it isn't used. */
export function fromRunner({ torMode, bridgeType }: ReturnType<Runner["settings"]> = {}): TorSettings {
  const mode = torMode?.toLowerCase();
  return {
    torenabled3: mode === "auto" || mode === "always" ? mode : "neveruse",
    useSnowFlake2: bridgeType === "SNOWFLAKE",
  };
}

export function toRunner({ torenabled3, useSnowFlake2 }: Partial<TorSettings>): {
  torMode?: string;
  bridgeType?: string;
} {
  return {
    ...(torenabled3 && { torMode: torenabled3 === "neveruse" ? "NEVER" : torenabled3.toUpperCase() }),
    ...(useSnowFlake2 !== undefined && { bridgeType: useSnowFlake2 ? "SNOWFLAKE" : "NONE" }),
  };
}

/** Those of the changes that differ from what is set already. */
export function withChange(settings: TorSettings, changes: Partial<TorSettings>): Partial<TorSettings> {
  const { torenabled3, useSnowFlake2 } = changes;
  return {
    ...(torenabled3 !== undefined && torenabled3 !== settings.torenabled3 && { torenabled3 }),
    ...(useSnowFlake2 !== undefined && useSnowFlake2 !== settings.useSnowFlake2 && { useSnowFlake2 }),
  };
}

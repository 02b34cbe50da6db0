/** Runs another program for the desktop's process, and no longer than this process lives: by itself an encoder would go on for hours. */
import { spawn } from "node:child_process";
import { CodedError } from "../src/base/coded-error";

/** The code on which `keep` ends when there is no such program, as shells do. */
const ABSENT = 127;

const HAS_GROUPS = process.platform !== "win32";

/** `hear` gets what the program says. Fails with "ENOENT" when it isn't there, else with the code on which it ended. */
export function runProgram(
  program: string,
  words: readonly string[],
  signal: AbortSignal,
  hear: (text: string) => void,
): Promise<void> {
  return new Promise((resolve, reject) => {
    signal.throwIfAborted();
    const keeper = spawn(process.execPath, ["-e", `(${keep.toString()})()`, "--", program, ...words], {
      stdio: ["pipe", "pipe", "ignore"],
      env: { ...process.env, ELECTRON_RUN_AS_NODE: "1" },
      windowsHide: true,
      // A group of its own, with the program in it
      detached: HAS_GROUPS,
    });
    const stop = () => keeper.stdin.destroy();
    signal.addEventListener("abort", stop);
    keeper.stdin.on("error", () => {});
    // If only the keeper was killed, the program would go on
    keeper.once("exit", (code) => code === null && endGroup(keeper.pid));
    keeper.stdout.setEncoding("utf8").on("data", hear);
    keeper.once("error", reject).once("close", (code) => {
      signal.removeEventListener("abort", stop);
      if (signal.aborted) reject(signal.reason as Error);
      else if (code === 0) resolve();
      else reject(new CodedError(code === ABSENT ? "ENOENT" : (code ?? "killed")));
    });
  });
}

function endGroup(leader: number | undefined): void {
  if (!leader || !HAS_GROUPS) return;
  try {
    process.kill(-leader, "SIGKILL");
  } catch {
    // Nobody is left in it
  }
}

/**
 * The keeper: a process between this one and the program, which ends the program when this process ends. It gets the
 * text of this function alone, so it can use nothing else of this file.
 */
function keep(): void {
  const { spawn: start } = process.getBuiltinModule("node:child_process");
  const [, program = "", ...words] = process.argv;
  const child = start(program, words, { stdio: ["ignore", "inherit", "ignore"], windowsHide: true });
  child.once("error", () => process.exit(127));
  child.once("exit", (code) => process.exit(code ?? 1));
  // Closes with the process at its other end, however that one ends
  process.stdin.on("error", () => {}).on("close", () => child.kill("SIGKILL"));
  process.stdin.resume();
}

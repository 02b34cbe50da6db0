/** The one way failures travel: a short code for programs, never a text for people. The error table turns codes into texts. */

export type ErrorCode = string | number;

export class CodedError extends Error {
  override readonly name = "CodedError";

  constructor(
    readonly code: ErrorCode,
    options?: ErrorOptions,
  ) {
    super(String(code), options);
  }
}

/** The code of anything that was thrown; what carries none counts as `fallback`. */
export function codeOf(error: unknown, fallback: ErrorCode = "network"): ErrorCode {
  if (error instanceof CodedError) return error.code;
  if (typeof error === "object" && error !== null && "code" in error) {
    const { code } = error;
    if (typeof code === "string" || (typeof code === "number" && !(error instanceof Error && error.name !== "Error")))
      return code;
  }
  return fallback;
}

/**
 * Reads a QR code with the camera. Whoever asks gets its words; otherwise it opens what the code names:
 *
 *     const words = await nav.api.ask("qrscanner", { answers: true });
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    qrscanner: ScannerOptions;
  }
  interface ScreenAnswers {
    qrscanner: string;
  }
}

export interface ScannerOptions {
  /** The words of the first code are answered as they are. */
  readonly answers?: boolean;
  /** Only requests of other sites, or only links into the application. */
  readonly typeoflink?: "pay" | "redirect";
}

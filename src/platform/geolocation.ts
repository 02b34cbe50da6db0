/** Asks the device once where it is; the person may refuse. */
export class Geolocation {
  get({ onSuccess, onError }: { onSuccess: PositionCallback; onError: (error: unknown) => void }): void {
    // Old web views have no such service
    const service = navigator.geolocation as Navigator["geolocation"] | undefined;
    if (service) service.getCurrentPosition(onSuccess, onError);
    else onError(new Error("No location service"));
  }
}

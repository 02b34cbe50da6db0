/**
 * Which pictures load by themselves. Whoever loads one tells its server that they are here, so only some servers may
 * have them.
 */
import { checkIfAllowedImageApply } from "../base/addresses-of-pictures";
import { surroundings } from "../payloads/surroundings";
import { pictureAddress } from "../ui/pictures";

/** The address to load; nothing for a picture from elsewhere. */
export function allowedPicture(address: string): string {
  return checkIfAllowedImageApply(pictureAddress(address), surroundings.pictureDomains);
}

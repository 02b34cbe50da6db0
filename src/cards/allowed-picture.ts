/** Whose pictures load by themselves: who sees one tells its server that they are here. */
import { checkIfAllowedImageApply } from "../base/addresses-of-pictures";
import { surroundings } from "../payloads/surroundings";
import { pictureAddress } from "../ui/pictures";

/** The address to load; nothing for a picture from elsewhere. */
export function allowedPicture(address: string): string {
  return checkIfAllowedImageApply(pictureAddress(address), surroundings.pictureDomains);
}

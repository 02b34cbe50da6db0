/** Whose pictures load by themselves: who sees one tells its server that they are here. */
import { checkIfAllowedImageApply } from "../base/addresses-of-pictures";
import { surroundings } from "../payloads/surroundings";
import { pictureAddress } from "../ui/pictures";

/** The address to load; nothing for a picture from elsewhere, nor for an embedded drawing: a few hundred letters keep a browser busy for seconds. */
export function allowedPicture(address: string): string {
  const place = pictureAddress(address);
  return /^data:image\/svg/i.test(place) ? "" : checkIfAllowedImageApply(place, surroundings.pictureDomains);
}

/** What accounts may not do yet. Like `trust.ts`, but loaded after the first posts. */
import type { UserStateRecord } from "../../net/wire/records";
import { DAY, registeredAt, type Trust } from "./trust";

export function canuseimagesincomments(trust: Trust, address = trust.myAddress): boolean {
  return (trust.standing(address)?.reputation ?? 0) > 100;
}

/** Registered less than a day ago. */
export function newuser(trust: Trust, address = trust.myAddress): boolean {
  const standing = address ? trust.standing(address) : undefined;
  if (!standing) return false;
  const { user_reg_date: registered } = standing as Partial<UserStateRecord>;
  return (registered === undefined ? registeredAt(standing) : registered * 1000) + DAY > Date.now();
}

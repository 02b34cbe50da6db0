/** The frame's reader is always a visitor. There is no way in, and no code that could read or use a key. */
import type * as whole from "../../../app/sign-in";
import { CodedError } from "../../../base/coded-error";
import type { User } from "../../../identity/user";

type Visitor = { readonly [Member in keyof User]: User[Member] };

const refuse = () => Promise.reject(new CodedError("notauthorized"));

const visitor: Visitor = {
  isEntering: false,
  stay: 0,
  imgur: { clientId: "", secret: "" },
  trouble: undefined,
  address: { value: "" },
  wallet: [],
  getstate: () => 0,
  isState: () => Promise.resolve(0),
  opened: () => Promise.resolve(),
  isItMe: () => false,
  validate: () => false,
  userRegistrationStatus: () => "not_authorizated",
  keys: () => undefined,
  cryptoKeys: () => [],
  walletAddress: () => undefined,
  signature: refuse,
  secret: () => Promise.resolve(undefined),
  isSecretKept: () => Promise.resolve(false),
  keepSecret: () => Promise.resolve(false),
  signin: refuse,
  changeTo: refuse,
  forget: refuse,
  signout: () => Promise.resolve(),
  isSignedOutElsewhere: () => false,
  endIfSignedOut: () => false,
  setstay: () => {},
};

export const createUser: typeof whole.createUser = () => visitor as User;

export const proxySigner: typeof whole.proxySigner = () => ({ signedIn: () => false, signature: refuse });

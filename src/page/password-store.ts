/**
 * Offers an account's secret to the browser's password store, which asks the person by itself. No form is needed for it, so nothing of the
 * secret ever stands in the page for that. Browsers without such a store do nothing.
 */
interface PageWithStore {
  readonly PasswordCredential?: new (entry: { readonly id: string; readonly password: string }) => Credential;
}

export async function offerToPasswordStore(account: string, secret: string): Promise<void> {
  const { PasswordCredential } = window as typeof window & PageWithStore;
  if (!PasswordCredential || !secret) return;
  try {
    await navigator.credentials.store(new PasswordCredential({ id: account, password: secret }));
  } catch {
    // They have said no, or the browser has
  }
}

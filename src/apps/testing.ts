/** For tests: calls an action as the host does once the app may, and notes what the person is asked. */
import type { Application } from "../frame/application";
import { actions } from "./action";
import type { Asking, InstalledApp, Shown } from "./host-contract";

interface Called {
  readonly answer: unknown;
  /** What the request window would say, of the action itself and of what it asks while it runs. */
  readonly questions: readonly Shown[];
}

const APP = {
  id: "chess.example",
  name: "Chess",
  manifest: { name: "Chess", descriptions: new Map() as ReadonlyMap<string, string> },
} as InstalledApp;

/** `refuses`: they say no to what the action asks. */
export async function call(
  app: Application,
  path: string,
  data: Readonly<Record<string, unknown>> = {},
  { refuses = false }: { readonly refuses?: boolean } = {},
): Promise<Called> {
  const action = actions.get(path);
  if (!action) throw new Error(`No action ${path}`);
  const questions: Shown[] = [];
  const host: Asking = {
    inTurn: (open) => open(),
    say: async (message) => void app.widgets.sitemessage(message),
    checkPermission: () => false,
    requestPermissions: () => Promise.resolve(),
    ask: (question) => {
      questions.push(question);
      return refuses ? Promise.reject(new Error("forbid")) : Promise.resolve();
    },
  };
  const wish = action.read(data, app);
  if (action.shown) questions.push(action.shown(wish, APP.id));
  const { value: address } = app.user.address;
  const answer = await action.run(wish, { app, id: APP.id, application: APP, address, host });
  // As it reaches the app: some values can't travel
  return { answer: structuredClone(answer), questions };
}

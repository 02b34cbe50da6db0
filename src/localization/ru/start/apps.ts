/** Links that a mini-app can open. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  reportminiapp: "Пожаловаться",
  askdefaultapplink: (app) => `Открыть эту ссылку в мини-приложении ${app}?`,
  nomoreaskdefaultapplink: (app) => `Всегда открывать ссылки ${app.scope} в мини-приложении ${app.name}`,
  redirectminiappsuccess: (app) => `Ссылка открыта в мини-приложении ${app}`,
});

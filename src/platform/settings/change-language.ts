/** The menu in which a person chooses the interface's language. */
import type { Services } from "../../frame/services";

/** `changed` runs after a choice, also when it was the present language. */
export function changeloc(
  { localization, widgets }: Pick<Services, "localization" | "widgets">,
  changed?: () => void,
): void {
  widgets.menuDialog({
    header: localization.e("footerLanguage"),
    items: Object.values(localization.available).map(({ key, name }) => ({
      text: name,
      present: key === localization.key,
      action(done) {
        done();
        void localization.set(key).then(changed);
      },
    })),
  });
}

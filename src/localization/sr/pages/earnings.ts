/** The page about earning with what one writes. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  monet_title: "Зарађујте оним што пишете на мрежи Corvella",
  monet_subtitle: "Оглашивачи плаћају бустове. Аутори деле оно што они плате.",
  monet_howworks_title: "Како то ради",
  monet_howworks_text_1:
    "Оглашивачи купују Zeltcoin и њиме бустују своје објаве на мрежи Corvella. Део тога добијају аутори чије објаве људи читају, оцењују и коментаришу. Оглашивачи и власници чворова више ће сазнати на нашем сајту.",
  monet_participation_title: "Ко може да учествује",
  monet_participation_text_1: "Свако чије сопствене објаве добијају искрене оцене и коментаре.",
  monet_participation_text_2:
    "Отворите свој профил на мрежи Corvella, изаберите монетизацију и укључите је. Ако имате питања, пишите подршци.",
  monet_participation_text_3: "Објаве које крше правила не доносе ништа.",
  monet_monet_withdrawal_title: "Како добијате зараду",
  monet_monet_withdrawal_text_1:
    "Стиже у ваш новчаник сваке недеље. Можете да је сачувате, потрошите на бустове или размените. Ако нешто недостаје, пишите подршци.",
  monet_calculation_title: "Како се рачуна исплата",
  monet_calculation_text1:
    "Бројимо оцене и коментаре које су ваше објаве током недеље добиле од људи с добром репутацијом и поредимо их с онима свих аутора.",
  monet_increaseearnings_title: "Како да зарадите више",
  monet_increaseearnings_text1: "Пишите редовно, и то о ономе што знате.",
  monet_increaseearnings_text2: "Одговарајте људима који коментаришу ваше објаве.",
  monet_increaseearnings_text3: "Делите своје објаве из мреже Corvella на другим сајтовима, уз свој позивни линк.",
  monet_footer_1: "Пишите на мрежи Corvella и зарађујте Zeltcoin",
  monet_signup: "Придружи се мрежи Corvella",
  monet_footer_2: "Имате питање? Пишите подршци.",
});

/** What the network has reached, and what it wants to. */
import type { Documents, LongText } from "../../documents";

const roadmap: LongText<Documents["roadmap"]> = ({ name }) => ({
  entries: [
    { d: "Février 2019", n: "Le premier bloc et la première publication.", r: true },
    { d: "Mars 2019", n: "Des notes en étoiles, et une réputation qui grandit avec elles.", r: true },
    { d: "Mai 2019", n: "Les commentaires, et les réponses aux commentaires.", r: true },
    { d: "Juillet 2019", n: `${name} pour Windows, macOS et Linux.`, r: true },
    { d: "Septembre 2019", n: "L'interface en plusieurs langues.", r: true },
    {
      d: "Novembre 2019",
      n: "Un portefeuille à soi à côté du compte, et des liens qui demandent des pièces.",
      r: true,
    },
    { d: "Janvier 2020", n: "L'explorateur de blocs : chacun peut regarder dans la chaîne.", r: true },
    { d: "Avril 2020", n: "De longs articles avec des images, des titres et des listes.", r: true },
    { d: "Juillet 2020", n: `${name} pour Android.`, r: true },
    { d: "Septembre 2020", n: "Des discussions privées, chiffrées d'un appareil à l'autre.", r: true },
    { d: "Décembre 2020", n: "Des vidéos sur des serveurs que beaucoup de gens font tourner.", r: true },
    { d: "Février 2021", n: "Les dons, et des publications montrées plus souvent.", r: true },
    { d: "Avril 2021", n: "Des paiements entre inconnus qu'une troisième personne peut surveiller.", r: false },
    { d: "Juin 2021", n: "Les directs.", r: true },
    { d: "Août 2021", n: "Le chemin par Tor, là où le réseau est bloqué.", r: true },
    { d: "Octobre 2021", n: "Des groupes avec leurs propres règles.", r: false },
    { d: "Décembre 2021", n: "Un marché avec les offres du voisinage.", r: false },
    { d: "2022", n: "Des nœuds qui tournent sur un téléphone.", r: false },
    { d: "2022", n: "Des votes sur les règles du réseau.", r: false },
    { d: "2022", n: "Un nom pour chaque compte, que d'autres réseaux comprennent aussi.", r: false },
  ],
});

export default roadmap;

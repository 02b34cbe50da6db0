/** Buying coins, and paying for them in another currency. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("it");

export const texts = (): Catalogue => ({
  // Buying coins
  buyforcrypto: "Compra con un'altra criptovaluta",
  buywithcreditcard: "Compra con una carta",
  buylogo: "Compra Zeltcoin (ZELT)",
  buypeertopeer: "Compra da altre persone",
  buy: "Compra",
  stakelogo: "Metti WZELT in staking",
  stakewrap: "Converti ZELT in WZELT",
  zelt_stake_info:
    "WZELT è ZELT sotto forma di token Ethereum. Ti serve un portafoglio nel browser, per esempio Metamask.",
  stakewzelt: "Metti WZELT in staking",
  zelt_application_info: "Compra ZELT in una mini-app di pagamento",
  buyswipelux: "Compra con una mini-app di pagamento",
  buycard: "VISA/Mastercard",
  buyusers: "Compra da altre persone",
  buyviacrypto: "Compra con un'altra criptovaluta",
  buyzeltexchnage: "Compra in un exchange",
  buyzeltexchnage_info: "Paga con un'altra criptovaluta o con una carta",
  buyzeltexchnagep2p: "Compra da altre persone",
  howToBuy: "Come comprare ZELT",
  zelt_commerce_tag_share_error:
    "Il tag «zelt_commerce» deve stare da solo, e un post con questo tag non può contenere video o immagini",
  zelt_commerce_info: "Gli scambi di ZELT tra persone non sono moderati e avvengono a tuo rischio.",
  e13181: "Non siamo riusciti a creare l'offerta. Riprova",
  e13197: "Ottieni monete",

  // Paying in another currency
  notselected: "Non scelto",
  donation: "Donazione",
  e13074: (minutes) =>
    `In attesa del pagamento. L'indirizzo è valido per ${counted(minutes, { one: "minuto", other: "minuti" })}`,
  e13075: "Il tempo per questo pagamento è scaduto",
  reactivate: "Riattiva",
  e13076: "Inquadra questo codice per pagare",
  e13204: "Indirizzo per i tuoi ZELT",
  e13205: "Opzioni",
  e13206: "Ricevi",
  e13207: "Invii",
  e13208: "Disponibile",
  e13209: "Acquista con un'altra criptovaluta",
  e13210: "Nuovo pagamento",
  e13211: "Compila questi campi",
  amount: "Importo",
  label: "Etichetta",
  message: "Messaggio",
  copylink: "Copia il link",
  e13212: "Crea un codice QR",
  e13213: "Indirizzo del destinatario",
  process: "Avanti",
  source: "Da",
  yourmessage: "Il tuo messaggio",
  e13214: "Quantità di ZELT",
  currency: "Valuta",
  e13215: "Scegli una valuta",
  e13216: "Valuta attuale",
  e13217: "Il tempo per questo pagamento è scaduto.",
  e13218: "In attesa della conferma della rete",
  e13219: "Stiamo inviando i tuoi ZELT",
  e13220: "I tuoi ZELT sono arrivati",
  e13221: "Vuoi cancellare i dati che abbiamo su questo pagamento? Il pagamento stesso non si può fermare.",
  e13198: "Attesa prevista",
  dealList: "Elenco degli scambi",
  dealOpen: "Scambio",
  dealUpdate: "Controlla di nuovo",
  dealError: (number) => `Qualcosa è andato storto. Ricarica la pagina e riprova (errore: ${number})`,
});

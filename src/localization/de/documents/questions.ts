/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

/**
 * Puts together the German questions and answers as groups, each with an id, a heading and its
 * list. A question `q` is plain text and can hold no tags; an answer `a` goes through `markup`,
 * since it has paragraphs and links. Where an answer names a button, `e` is called with the key of
 * that text, as in `e("shareAuthor")`, a key that interface/authors.ts fills, so the wording isn't
 * typed twice. Ids don't follow the wording of the questions and stay untranslated. Step numbers
 * are typed into `q`: "earncorvella2en" is step 1 and "earncorvella10en" step 9, so a step put in
 * between means renumbering those after it by hand.
 */
const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "how-it-works",
      name: `So funktioniert ${name}`,
      group: [
        {
          id: "what-is",
          q: `Was ist ${name}?`,
          a: markup`<p>Ein soziales Netzwerk, das niemandem gehört. Sie schreiben Beiträge, Artikel und Kommentare, teilen Bilder und Videos und bewerten, was andere schreiben. Aufbewahrt wird das alles von vielen Computern in vielen Ländern. Deshalb kann keine Firma es abschalten, verkaufen oder über Nacht die Regeln ändern.</p>`,
        },
        {
          id: "how-it-words",
          q: "Wie fange ich an?",
          a: markup`<p>Lesen können Sie ohne Konto. Zum Schreiben drücken Sie auf „${e("signupmenu")}“: Sie wählen einen Namen, schreiben zwölf Wörter auf und lösen ein kleines Rätsel. Das kostet nichts. Das Netzwerk schenkt Ihnen dann ein paar Münzen für die ersten Beiträge, meist innerhalb weniger Minuten. Niemand fragt nach E-Mail-Adresse oder Telefonnummer.</p>`,
        },
        {
          id: "signback",
          q: "Wie melde ich mich wieder an? Und wenn ich meine Wörter verliere?",
          a: markup`<p>Mit Ihren zwölf Wörtern oder mit Ihrem privaten Schlüssel. Drücken Sie auf „${e("signinmenu")}“ und geben Sie die Wörter in ihrer Reihenfolge ein. Sie sind Name und Passwort in einem. Wer sie verliert, verliert das Konto: Niemand kann sie noch einmal schicken, auch nicht die Menschen hinter ${name}. Schreiben Sie sie deshalb auf Papier und bewahren Sie es zu Hause auf.</p>`,
        },
        {
          id: "behind-scenes",
          q: "Was geschieht, wenn ich etwas veröffentliche, und wer sieht es?",
          a: markup`<p>Ihr Gerät unterschreibt den Beitrag mit Ihrem Schlüssel und schickt ihn ins Netzwerk. Nach Sekunden können andere ihn lesen, auch ohne Konto: Betrachten Sie jeden Beitrag als öffentlich. Etwa eine Minute später steht er im nächsten Block, und von da an hat jede Node eine Kopie. Reißt die Verbindung ab, wartet der Beitrag auf Ihrem Gerät und geht von selbst hinaus. Private Chats sind verschlüsselt.</p>`,
        },
        {
          id: "blocks",
          q: "Was ist ein Block?",
          a: markup`<p>Eine Seite in einem Buch, das viele Menschen abschreiben. Etwa jede Minute füllt das Netzwerk eine neue Seite mit allem, was gerade geschrieben, bewertet und bezahlt wurde. Herausgerissen wird keine. Deshalb kann niemand Ihre Worte heimlich ändern, und deshalb können auch Sie sie nicht endgültig zurücknehmen.</p>`,
        },
      ],
    },
    {
      id: "zeltcoin",
      name: "Zeltcoin (ZELT)",
      group: [
        {
          id: "app-store",
          q: "Wozu gibt es hier Münzen?",
          a: markup`<p>Alles, was Sie schreiben, braucht eine winzige Menge davon. So können Maschinen das Netzwerk nicht überfluten. Sie können damit auch Autoren danken, jemanden abonnieren oder einen Beitrag öfter zeigen lassen. Für den Alltag reichen die Münzen vom Anfang.</p>`,
        },
        {
          id: "zeltcoinstock",
          q: "Wer macht neue Münzen, und was sind sie wert?",
          a: markup`<p>Das Netzwerk selbst. Es gibt neue Münzen den Nodes, die es am Laufen halten. Niemand kann mehr davon machen, als die Regeln erlauben; die Zahlen stehen im <a href="/blockexplorer/">Block-Explorer</a>. Den Preis machen Käufer und Verkäufer. Er ändert sich jeden Tag und kann auf null fallen.</p>`,
        },
      ],
    },
    {
      id: "buy-zelt",
      name: "So kaufen Sie ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "Wo kann ich ZELT kaufen?",
          a: markup`<p>Von anderen Menschen auf ${name}, die dafür Geld nehmen, oder in Ihrer Wallet mit einer anderen Kryptowährung: Drücken Sie dort auf „${e("buy")}“.</p>`,
        },
        {
          id: "buy-zelt23",
          q: "Wie finde ich jemanden, der verkauft?",
          a: markup`<p>Sehen Sie sich die Angebote auf dem Marktplatz an und wer sie geschrieben hat. Wählen Sie jemanden mit guter Reputation, der schon länger hier ist.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "Worüber sprechen wir zuerst?",
          a: markup`<p>Über den Preis, wie Sie zahlen und wer den Anfang macht. Schreiben Sie im Chat, und halten Sie dort fest, was Sie vereinbart haben.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "Was braucht die andere Seite von mir?",
          a: markup`<p>Nur Ihre Adresse. Sie steht in Ihrer Wallet unter „${e("wrecieve")}“. Geben Sie niemandem Ihre zwölf Wörter: Sie öffnen Ihr Konto.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "Wann kommen die Münzen an?",
          a: markup`<p>Meist wenige Minuten, nachdem sie gesendet wurden. Ihre Wallet zeigt sie von selbst.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "Und wenn etwas schiefgeht?",
          a: markup`<p>Niemand kann eine Zahlung zurückholen, auch ${name} nicht. Fangen Sie deshalb mit einem kleinen Betrag an, und kaufen Sie mehr, wenn er angekommen ist.</p>`,
        },
      ],
    },
    {
      id: "earncorvellaen",
      name: "Eine Node betreiben und ZELT verdienen",
      group: [
        {
          id: "earncorvella1en",
          q: "Was ist eine Node?",
          a: markup`<p>Ein Programm, das eine Kopie des Netzwerks aufbewahrt und weitergibt. Je mehr Menschen eines betreiben, desto schwerer lässt sich jemand zum Schweigen bringen. Ab und zu macht eine Node den nächsten Block, und das Netzwerk bezahlt sie dafür mit neuen Münzen.</p>`,
        },
        {
          id: "earncorvella2en",
          q: "1. Der richtige Computer",
          a: markup`<p>Er muss Tag und Nacht laufen und braucht eine beständige Verbindung, 5 GB freien Arbeitsspeicher und mindestens 50 GB freien Platz auf einer SSD. Darauf läuft Windows oder Linux. Schnell muss er nicht sein.</p>`,
        },
        {
          id: "earncorvella3en",
          q: "2. Die Node herunterladen",
          a: markup`<p>Sie kommt mit der ${name}-App für Computer. Nehmen Sie die von unserer <a href="about?id=about-easynode">Seite für Nodes</a> und von nirgends sonst. Programme aus anderen Quellen können die Münzen stehlen, die Sie hineinlegen.</p>`,
        },
        {
          id: "earncorvella4en",
          q: "3. Installieren und starten",
          a: markup`<p>Öffnen Sie die heruntergeladene Datei und folgen Sie ihren Schritten. Melden Sie sich dann in der App an, öffnen Sie dort Ihre eigenen Seiten, wählen Sie „${e("easyNode_e10000")}“ und drücken Sie auf „${e("easyNode_e10001")}“.</p>`,
        },
        {
          id: "earncorvella5en",
          q: "4. Aufholen lassen",
          a: markup`<p>Die Node lädt zuerst alles, was hier je geschrieben wurde. Das dauert einige Stunden bis wenige Tage. Sie zeigt, wie weit sie ist. Sie können sie zwischendurch schließen: Sie macht dort weiter, wo sie aufgehört hat.</p>`,
        },
        {
          id: "earncorvella6en",
          q: "5. Ihre Wallet kennenlernen",
          a: markup`<p>Die Node hat eine eigene Wallet, auf derselben Seite. Ihre zwölf Wörter öffnen sie nicht: Die Schlüssel liegen in einer Datei auf diesem Computer. Wer die verliert, verliert die Münzen darin.</p>`,
        },
        {
          id: "earncorvella7en",
          q: "6. Die Wallet sichern",
          a: markup`<p>Drücken Sie auf „${e("easyNode_e10029")}“ und legen Sie die gespeicherte Datei auf ein anderes Gerät, etwa auf einen USB-Stick in der Schublade. Dann kostet eine kaputte Festplatte Sie nichts. Geben Sie die Datei niemandem: Wer sie hat, kann die Münzen nehmen.</p>`,
        },
        {
          id: "earncorvella8en",
          q: "7. Eine Adresse anlegen",
          a: markup`<p>Drücken Sie in der Wallet der Node auf „${e("easyNode_e10027")}“. Sie zeigt Ihnen eine neue Adresse; kopieren Sie sie.</p>`,
        },
        {
          id: "earncorvella9en",
          q: "8. Münzen hineinlegen",
          a: markup`<p>Öffnen Sie hier auf ${name} Ihre Wallet, drücken Sie auf „${e("wsend")}“ und fügen Sie die Adresse der Node ein. Senden Sie erst einen kleinen Betrag und den Rest, wenn er angekommen ist. Zahlungen lassen sich nicht zurückholen.</p>`,
        },
        {
          id: "earncorvella10en",
          q: "9. Warten, bis sie zählen",
          a: markup`<p>Die Münzen müssen eine Weile in der Node ruhen, bevor sie mitmachen. Sobald sie es tun, steht neben „${e("easyNode_e10023")}“ das Wort „${e("easyNode_e10031")}“. Lassen Sie den Computer an und die App offen.</p>`,
        },
        {
          id: "earncorvella11en",
          q: "Wie viel werde ich verdienen?",
          a: markup`<p>Eine Summe kann niemand versprechen. Welche Node den nächsten Block macht, entscheidet das Los: Je mehr Münzen in Ihrer liegen, desto besser stehen ihre Chancen. Der Rechner auf der <a href="about?id=about-easynode">Seite für Nodes</a> gibt Ihnen eine Vorstellung.</p>`,
        },
        {
          id: "earncorvella12en",
          q: "Wie bekomme ich meine Münzen zurück?",
          a: markup`<p>Sie gehören die ganze Zeit Ihnen. Drücken Sie in der Wallet der Node auf „${e("easyNode_e10028")}“ und fügen Sie Ihre eigene Adresse ein. Sie steht hier in Ihrer Wallet unter „${e("wrecieve")}“.</p>`,
        },
      ],
    },
    {
      id: "video",
      name: "Videos",
      group: [
        {
          id: "savevideo",
          q: "Kann ich ein Video für später behalten?",
          a: markup`<p>Ja. Öffnen Sie das Menü des Beitrags und wählen Sie „${e("savePost")}“. In den Apps für Computer und Android kommt das Video mit und läuft auch ohne Verbindung. Gespeichertes finden Sie unter „${e("saved")}“.</p>`,
        },
        {
          id: "permissions",
          q: "Warum kann ich noch keine Videos hochladen?",
          a: markup`<p>Videos brauchen viel Platz, deshalb wollen die Server erst ein wenig Vertrauen: mindestens 5 ZELT auf dem Konto oder eine Reputation von 100. Bis dahin können Sie Videos von anderen Seiten über ihren Link teilen.</p>`,
        },
        {
          id: "stats",
          q: "Wie viele haben mein Video gesehen?",
          a: markup`<p>Öffnen Sie Ihre eigenen Seiten und wählen Sie „${e("videoCabinet")}“. Dort stehen bei jedem Video Aufrufe, Bewertungen und Kommentare.</p>`,
        },
        {
          id: "technology",
          q: "Wo liegen die Videos?",
          a: markup`<p>Auf Videoservern, die verschiedene Menschen für das Netzwerk betreiben; in der Blockchain steht nur der Link. Während Sie zusehen, gibt Ihr Gerät vielleicht Teile des Films an andere weiter, die ihn auch gerade sehen. In den Einstellungen können Sie das abschalten: „${e("videop2psettings")}“.</p>`,
        },
        {
          id: "taking time",
          q: "Warum dauert es so lange, bis mein Video läuft?",
          a: markup`<p>Nach dem Hochladen macht der Server Kopien in mehreren Größen, damit der Film auch auf einem Telefon mit schwacher Verbindung läuft. Bei einem langen Film dauert das eine Stunde oder mehr. Ihren Beitrag können Sie inzwischen schreiben: Er erscheint, sobald das Video fertig ist.</p>`,
        },
      ],
    },
    {
      id: "Uploading",
      name: "So laden Sie ein Video hoch",
      group: [
        {
          id: "Uploading1",
          q: "Was kann ich hochladen?",
          a: markup`<p>Video- und Audiodateien bis 4 GB, in fast jedem Format: mp4, mov, mkv, avi und andere. Es muss etwas sein, das Sie veröffentlichen dürfen.</p>`,
        },
        {
          id: "Uploading2",
          q: "1. Einen Beitrag anfangen",
          a: markup`<p>Klicken Sie oben auf der Startseite in das Feld „${e("whatsnew")}“.</p>`,
        },
        {
          id: "Uploading3",
          q: "2. Das Video hinzufügen",
          a: markup`<p>Drücken Sie unter dem Feld auf „${e("peertubeAddVideo")}“ und dann auf „${e("selectVideoFile")}“.</p>`,
        },
        {
          id: "Uploading4",
          q: "3. Reisen lassen",
          a: markup`<p>Sie sehen, wie weit es ist. Sie können das Fenster verkleinern und weiterschreiben. Bricht die Verbindung ab, geht es danach von selbst weiter. Haben Sie die Seite geschlossen, wählen Sie dieselbe Datei noch einmal.</p>`,
        },
        {
          id: "Uploading5",
          q: "4. Sagen, worum es geht",
          a: markup`<p>Geben Sie dem Video einen Titel, schreiben Sie ein paar Worte dazu und fügen Sie Tags hinzu, damit man es findet.</p>`,
        },
        {
          id: "Uploading6",
          q: "5. Ein Bild wählen",
          a: markup`<p>Man sieht es, bevor man das Video startet. Der Server schlägt eines aus dem Film vor; mit „${e("art_changecover")}“ nehmen Sie ein anderes.</p>`,
        },
        {
          id: "Uploading7",
          q: "6. Veröffentlichen",
          a: markup`<p>Drücken Sie auf „${e("spost")}“. Beiträge sind öffentlich und bleiben in der Blockchain, also sehen Sie vorher noch einmal hin. Ein Video, das drei Wochen lang in keinem Beitrag steht, wird vom Server gelöscht.</p>`,
        },
      ],
    },
    {
      id: "Myvideos",
      name: "Ihre Videos an einem Ort",
      group: [
        {
          id: "Myvideos1",
          q: "Wo sind alle meine Videos?",
          a: markup`<p>Öffnen Sie Ihre eigenen Seiten und wählen Sie „${e("videoCabinet")}“. Dort steht, was Sie veröffentlicht haben, neben dem, was noch auf seinen Beitrag wartet.</p>`,
        },
        {
          id: "Myvideos2",
          q: "Wie finde ich eines von vielen?",
          a: markup`<p>Geben Sie ein Wort aus seinem Namen in das Suchfeld ein, oder ordnen Sie die Liste anders: nach Datum, Bewertung oder Zahl der Kommentare.</p>`,
        },
        {
          id: "Myvideos3",
          q: "Wie veröffentliche ich ein Video, das ich schon hochgeladen habe?",
          a: markup`<p>Suchen Sie es unter „${e("unPostedVideos")}“ und drücken Sie auf „${e("attachVideoLenta")}“. Der Beitrag öffnet sich mit dem Video darin.</p>`,
        },
        {
          id: "Myvideos4",
          q: "Kann ich sein Bild ändern?",
          a: markup`<p>Ja, mit „${e("editWallpaper")}“ im Menü des Videos. Das neue Bild steht dann auch in den Beiträgen.</p>`,
        },
        {
          id: "Myvideos5",
          q: "Kann ich Name oder Beschreibung ändern?",
          a: markup`<p>Ja. Solange es nicht gepostet ist, mit „${e("editVideoDescription")}“ im Menü des Videos, danach im Menü seines Beitrags.</p>`,
        },
        {
          id: "Myvideos6",
          q: "Wie lösche ich ein Video?",
          a: markup`<p>Mit „${e("removeVideo")}“ in seinem Menü. Der Film ist dann vom Server verschwunden und kommt nicht wieder. Ein Beitrag, der ihn gezeigt hat, bleibt ohne den Film stehen, bis Sie auch ihn löschen.</p>`,
        },
      ],
    },
    {
      id: "roadmap",
      name,
      group: [
        {
          id: "walletaddresses",
          q: "Was ist der Unterschied zwischen meiner Adresse und den Adressen meiner Wallet?",
          a: markup`<p>Ihre Adresse gehört zu Ihrem Konto: Jeder sieht, was darauf ankommt und davon abgeht. Die Adressen Ihrer Wallet sind nicht mit Ihrem Profil verbunden. Dieselben zwölf Wörter öffnen beides.</p>`,
        },
        {
          id: "linktoprofile",
          q: "Wie lade ich jemanden ein?",
          a: markup`<p>Öffnen Sie Ihre Seite, wählen Sie „${e("shareAuthor")}“ und schicken Sie den Link. Wer darüber dazukommt, folgt Ihnen sofort.</p>`,
        },
        {
          id: "starsystem",
          q: "Was bedeuten die Sterne?",
          a: markup`<p>Drei bis fünf Sterne sagen, wie gut Ihnen ein Beitrag gefällt, und heben die Reputation seines Autors. Ein oder zwei Sterne sind nur für Verbotenes da, etwa Gewalt, Spam oder gestohlene Werke. Gefällt Ihnen ein Beitrag einfach nicht, gehen Sie weiter. Eine Bewertung lässt sich nicht ändern oder zurücknehmen.</p>`,
        },
        {
          id: "updateprofiletime",
          q: "Wie oft kann ich mein Profil ändern?",
          a: markup`<p>Einmal in der Stunde. Alle sehen die Änderung, sobald sie im nächsten Block steht, meist nach ein bis zwei Minuten.</p>`,
        },
        {
          id: "mobileapp",
          q: "Gibt es eine App für mein Telefon?",
          a: markup`<p>Für Android finden Sie eine auf der <a href="about?id=about-download">Download-Seite</a>. Auf dem iPhone öffnen Sie diese Seite im Browser und <a href="corvella_iphone">legen sie auf den Home-Bildschirm</a>.</p>`,
        },
        {
          id: "postinglimit",
          q: "Wie viel kann ich an einem Tag schreiben?",
          a: markup`<p>Das hängt von Ihrer Reputation ab und wächst mit ihr. Was heute noch übrig ist, steht auf Ihren eigenen Seiten unter „${e("limits")}“. Die Limits halten Maschinen davon ab, das Netzwerk zu überfluten, und füllen sich innerhalb eines Tages wieder.</p>`,
        },
        {
          id: "reputation",
          q: "Was ist Reputation?",
          a: markup`<p>Eine Zahl, die zeigt, wie andere bewerten, was Sie schreiben. Gute Bewertungen heben sie, schlechte senken sie. Mit einer höheren können Sie am Tag mehr tun und Videos hochladen.</p>`,
        },
        {
          id: "deletepostoruser",
          q: "Kann ich einen Beitrag zurücknehmen oder mein Konto löschen?",
          a: markup`<p>Beiträge ändern und löschen Sie in ihrem Menü. Sie verschwinden dann von ${name}, aber in der Blockchain können Kopien für immer bleiben. Das Konto löschen Sie in den Einstellungen, und auch das ist endgültig. Schreiben Sie nichts, was Sie zurücknehmen müssten.</p>`,
        },
        {
          id: "usersearch",
          q: "Wie finde ich andere Menschen?",
          a: markup`<p>Geben Sie ihren Namen oben in das Suchfeld ein. Es findet auch Beiträge und Tags.</p>`,
        },
        {
          id: "follow",
          q: "Wie folge ich jemandem?",
          a: markup`<p>Öffnen Sie die Seite der Person und drücken Sie auf „${e("follow")}“. Ihre Beiträge stehen dann unter „${e("e13137")}“. Wem Sie folgen, kann jeder sehen.</p>`,
        },
        {
          id: "otherbrowsers",
          q: `In welchen Browsern läuft ${name}?`,
          a: markup`<p>In allen aktuellen: Chrome, Edge, Firefox, Safari und ihren Verwandten. Sieht etwas falsch aus, aktualisieren Sie zuerst den Browser.</p>`,
        },
        {
          id: "replypost",
          q: "Wie antworte ich auf einen Beitrag?",
          a: markup`<p>Schreiben Sie einen Kommentar darunter. Um auf einen Kommentar zu antworten, drücken Sie dort auf „${e("reply")}“. Sie können den Beitrag auch mit ein paar eigenen Worten weitergeben.</p>`,
        },
        {
          id: "addtags",
          q: "Wozu sind Tags gut?",
          a: markup`<p>Über sie findet man Ihren Beitrag. Schreiben Sie ein Wort mit # davor, oder wählen Sie eines unter dem Beitrag. Zwei oder drei passende sind mehr wert als zehn unpassende.</p>`,
        },
        {
          id: "usepublicaddress",
          q: "Kann sich jemand mit meiner Adresse anmelden?",
          a: markup`<p>Nein. Ihre Adresse ist wie eine Hausnummer: Sie können sie jedem geben, der Ihnen Münzen schicken möchte. Die Tür öffnen nur die zwölf Wörter oder der private Schlüssel. Niemand von ${name} wird Sie je danach fragen.</p>`,
        },
        {
          id: "desktopmac",
          q: "Gibt es eine App für meinen Computer?",
          a: markup`<p>Ja, für Windows, macOS und Linux, auf der <a href="about?id=about-download">Download-Seite</a>. Sie funktioniert auch dort, wo diese Seite gesperrt ist, und hebt Videos für später auf.</p>`,
        },
        {
          id: "dark-mode",
          q: "Gibt es ein dunkles Design?",
          a: markup`<p>Ja. Öffnen Sie die Einstellungen und wählen Sie unter „${e("settingsTheme")}“ den Punkt „${e("e13267")}“.</p>`,
        },
        {
          id: "banning",
          q: "Kann mein Konto geschlossen werden?",
          a: markup`<p>Keine Firma kann das. Aber die Menschen hier entscheiden gemeinsam, was sie nicht wollen: Eine Jury aus ihnen kann ausblenden, was gegen die Regeln verstößt, und ein Konto, dessen Reputation auf -12 fällt, kann nichts mehr schreiben. Außerdem kann jeder Sie für sich selbst blockieren. Lesen können Sie weiterhin, und Ihre Münzen bleiben Ihre.</p>`,
        },
        {
          id: "Apple App",
          q: "Warum gibt es keine App in Apples Store?",
          a: markup`<p>Ein Store kann eine App jederzeit entfernen. Deshalb lebt ${name} auf dem iPhone im Browser: <a href="corvella_iphone">Legen Sie es auf den Home-Bildschirm</a>, und es öffnet sich wie jede andere App.</p>`,
        },
        {
          id: "Missing ZELKT",
          q: "Wo sind meine Münzen?",
          a: markup`<p>Sehen Sie zuerst nach, ob Sie im richtigen Konto angemeldet sind: Jedes hat eine eigene Wallet. Gerade gesendete Münzen brauchen ein paar Minuten. Was im Staking liegt oder auf seinen Block wartet, zählt später. Ihre Zahlungen stehen in der Wallet mit Datum und Stand; der <a href="/blockexplorer/">Block-Explorer</a> zeigt allen dasselbe.</p>`,
        },
      ],
    },
  ],
});

/**
 * The function itself goes out, not finished answers. Nothing is put together until somebody calls
 * it with the name and `e`, and each call builds all the groups anew. The button names are fetched
 * during that call, so a result that is kept also keeps the names of that moment. Limits in the
 * answers, such as 5 ZELT or a reputation of 100 for uploading videos, or 4 GB for a file, are
 * typed in as words and are not read from any setting: when a rule changes, the sentence must be
 * changed too. The reputation of -12 also stands in racism.ts, and the two should agree.
 */
export default questions;

/** What the page says while the app can't run. The app's own texts aren't there yet. */
const notices = {
  en: {
    otherTab: 'The app is open in another tab. It starts here as soon as that tab is closed.',
    storageFull:
      'This device has no storage left. Make room on it, for example by deleting photos. The app then starts by itself. What you have saved is kept.',
    noStorage:
      'The browser gives the app no storage here. Use a normal window instead of a private one, and allow cookies.',
    insecure: "The app can't start because its address isn't secure. The address has to begin with https.",
    noWebAssembly:
      'A strict security mode has turned off WebAssembly, which the app needs. Make an exception for this page in the settings of the browser or the device.',
    startsAgain: "The app couldn't start. It will try again in a moment.",
  },
  de: {
    otherTab:
      'Die App ist in einem anderen Tab geöffnet. Sie startet hier, sobald jener Tab geschlossen ist.',
    storageFull:
      'Der Speicher dieses Geräts ist voll. Schaffen Sie Platz, zum Beispiel durch Löschen von Fotos. Die App startet dann von selbst. Was Sie gespeichert haben, bleibt erhalten.',
    noStorage:
      'Der Browser gibt der App hier keinen Speicher. Verwenden Sie ein normales Fenster statt eines privaten, und erlauben Sie Cookies.',
    insecure:
      'Die App kann nicht starten, weil ihre Adresse nicht sicher ist. Die Adresse muss mit https beginnen.',
    noWebAssembly:
      'Ein strenger Sicherheitsmodus hat WebAssembly abgeschaltet, das die App benötigt. Machen Sie in den Einstellungen des Browsers oder des Geräts eine Ausnahme für diese Seite.',
    startsAgain: 'Die App konnte nicht starten. Sie versucht es gleich noch einmal.',
  },
  es: {
    otherTab: 'La aplicación está abierta en otra pestaña. Se iniciará aquí en cuanto se cierre esa pestaña.',
    storageFull:
      'El almacenamiento de este dispositivo está lleno. Libere espacio, por ejemplo eliminando fotos. La aplicación se iniciará entonces por sí sola. Lo que ha guardado se conserva.',
    noStorage:
      'Aquí el navegador no ofrece almacenamiento a la aplicación. Use una ventana normal en lugar de una privada y permita las cookies.',
    insecure:
      'La aplicación no se puede iniciar porque su dirección no es segura. La dirección debe empezar por https.',
    noWebAssembly:
      'Un modo de seguridad estricto ha desactivado WebAssembly, que la aplicación necesita. Haga una excepción para esta página en los ajustes del navegador o del dispositivo.',
    startsAgain: 'La aplicación no se ha podido iniciar. Lo volverá a intentar enseguida.',
  },
  fr: {
    otherTab:
      "L'application est ouverte dans un autre onglet. Elle démarrera ici dès que cet onglet sera fermé.",
    storageFull:
      "L'espace de stockage de cet appareil est plein. Libérez de la place, par exemple en supprimant des photos. L'application démarrera alors d'elle-même. Ce que vous avez enregistré est conservé.",
    noStorage:
      "Le navigateur ne donne ici aucun espace de stockage à l'application. Utilisez une fenêtre normale au lieu d'une fenêtre privée et autorisez les cookies.",
    insecure:
      "L'application ne peut pas démarrer, car son adresse n'est pas sécurisée. L'adresse doit commencer par https.",
    noWebAssembly:
      "Un mode de sécurité strict a désactivé WebAssembly, dont l'application a besoin. Ajoutez une exception pour cette page dans les réglages du navigateur ou de l'appareil.",
    startsAgain: "L'application n'a pas pu démarrer. Elle va réessayer dans un instant.",
  },
  nl: {
    otherTab: 'De app is geopend in een ander tabblad. Ze start hier zodra dat tabblad is gesloten.',
    storageFull:
      "De opslag van dit apparaat is vol. Maak ruimte, bijvoorbeeld door foto's te verwijderen. De app start dan vanzelf. Wat u hebt opgeslagen, blijft bewaard.",
    noStorage:
      'De browser geeft de app hier geen opslag. Gebruik een normaal venster in plaats van een privévenster en sta cookies toe.',
    insecure: 'De app kan niet starten, omdat het adres niet veilig is. Het adres moet met https beginnen.',
    noWebAssembly:
      'Een strenge beveiligingsmodus heeft WebAssembly uitgeschakeld, dat de app nodig heeft. Maak in de instellingen van de browser of het apparaat een uitzondering voor deze pagina.',
    startsAgain: 'De app kon niet starten. Ze probeert het zo meteen opnieuw.',
  },
  pt: {
    otherTab: 'O aplicativo está aberto em outra aba. Ele inicia aqui assim que essa aba for fechada.',
    storageFull:
      'O armazenamento deste dispositivo está cheio. Libere espaço, por exemplo excluindo fotos. O aplicativo então inicia sozinho. O que você salvou está preservado.',
    noStorage:
      'Aqui o navegador não oferece armazenamento ao aplicativo. Use uma janela normal em vez de uma anônima e permita cookies.',
    insecure:
      'O aplicativo não pode iniciar porque o endereço não é seguro. O endereço deve começar com https.',
    noWebAssembly:
      'Um modo de segurança rigoroso desativou o WebAssembly, de que o aplicativo precisa. Adicione uma exceção para esta página nas configurações do navegador ou do dispositivo.',
    startsAgain: 'O aplicativo não pôde iniciar. Ele tentará de novo em instantes.',
  },
};

/**
 * The names come from the English block alone, so a new notice has to be added there first. The
 * other languages must then have it too: the lookup in `noticeText` indexes whichever language was
 * chosen, and under strict type checking it no longer compiles if one block lacks the name. A name
 * that stands only in another block, say in `de`, isn't part of this type, so nobody can ask for
 * it. Misspelled names are likewise found while compiling, not by a user who would see an empty
 * message.
 */
type Notice = keyof (typeof notices)['en'];

/**
 * Expects a code already cut to two small letters, because the keys are compared exactly: `de-AT`
 * itself would not be found, but `de` is. The languages `it-IT`, `fr-CH`, `en` become `it`, `fr`,
 * `en`; `it` has no block, so `fr` wins although `en` is there as well. If none fits, `find`
 * answers undefined and English is used. The operator `in` also sees inherited names such as
 * `toString`, which two letters can't match. The type predicate lets `find` answer a key of
 * `notices` instead of any string, which the lookup below depends on.
 */
const isKnown = (language: string): language is keyof typeof notices => language in notices;

/** The first of the browser's languages that the app has. */
export const noticeLanguage = navigator.languages.map(language => language.slice(0, 2)).find(isKnown) ?? 'en';

/**
 * Needs no fallback for a missing text, since the type of `notice` and that of `noticeLanguage`
 * admit only keys that exist. With `de` as the language, `otherTab` gives the German sentence
 * about the other tab. The language is chosen once, when this module loads, so all notices of a
 * page share it, and a change in the browser's settings shows only after the module has loaded
 * again. The texts are complete sentences without placeholders, so they can be shown as they are.
 */
export const noticeText = (notice: Notice) => notices[noticeLanguage][notice];

/** What the page says while the app can't run. The app's own texts aren't there yet. */
const notices = {
  en: {
    otherTab: 'The app is open in another tab. It starts here as soon as that tab is closed.',
    storageFull:
      'This device has no storage left. Make room on it, for example by deleting photos. The app then starts by itself. What you have saved is kept.',
    startsAgain: "The app couldn't start. It will try again in a moment.",
  },
  de: {
    otherTab:
      'Die App ist in einem anderen Tab geöffnet. Sie startet hier, sobald jener Tab geschlossen ist.',
    storageFull:
      'Der Speicher dieses Geräts ist voll. Schaffen Sie Platz, zum Beispiel durch Löschen von Fotos. Die App startet dann von selbst. Was Sie gespeichert haben, bleibt erhalten.',
    startsAgain: 'Die App konnte nicht starten. Sie versucht es gleich noch einmal.',
  },
  es: {
    otherTab: 'La aplicación está abierta en otra pestaña. Se iniciará aquí en cuanto se cierre esa pestaña.',
    storageFull:
      'El almacenamiento de este dispositivo está lleno. Libere espacio, por ejemplo eliminando fotos. La aplicación se iniciará entonces por sí sola. Lo que ha guardado se conserva.',
    startsAgain: 'La aplicación no se ha podido iniciar. Lo volverá a intentar enseguida.',
  },
  fr: {
    otherTab:
      "L'application est ouverte dans un autre onglet. Elle démarrera ici dès que cet onglet sera fermé.",
    storageFull:
      "L'espace de stockage de cet appareil est plein. Libérez de la place, par exemple en supprimant des photos. L'application démarrera alors d'elle-même. Ce que vous avez enregistré est conservé.",
    startsAgain: "L'application n'a pas pu démarrer. Elle va réessayer dans un instant.",
  },
  nl: {
    otherTab: 'De app is geopend in een ander tabblad. Ze start hier zodra dat tabblad is gesloten.',
    storageFull:
      "De opslag van dit apparaat is vol. Maak ruimte, bijvoorbeeld door foto's te verwijderen. De app start dan vanzelf. Wat u hebt opgeslagen, blijft bewaard.",
    startsAgain: 'De app kon niet starten. Ze probeert het zo meteen opnieuw.',
  },
  pt: {
    otherTab: 'O aplicativo está aberto em outra aba. Ele inicia aqui assim que essa aba for fechada.',
    storageFull:
      'O armazenamento deste dispositivo está cheio. Libere espaço, por exemplo excluindo fotos. O aplicativo então inicia sozinho. O que você salvou está preservado.',
    startsAgain: 'O aplicativo não pôde iniciar. Ele tentará de novo em instantes.',
  },
};

export type Notice = keyof (typeof notices)['en'];

const isKnown = (language: string): language is keyof typeof notices => language in notices;

/** The text in the first of the browser's languages that the app has. */
export const noticeText = (notice: Notice) =>
  notices[navigator.languages.map(language => language.slice(0, 2)).find(isKnown) ?? 'en'][notice];

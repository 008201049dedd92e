import medium from 'pdfmake/build/fonts/Roboto/Roboto-Medium.ttf?inline';
import regular from 'pdfmake/build/fonts/Roboto/Roboto-Regular.ttf?inline';
import pdfMaker from 'pdfmake/build/pdfmake';

const toBase64 = (dataUrl: string) => dataUrl.slice(dataUrl.indexOf(',') + 1);

pdfMaker.addVirtualFileSystem({ 'Regular.ttf': toBase64(regular), 'Medium.ttf': toBase64(medium) });
pdfMaker.setFonts({
  Roboto: {
    normal: 'Regular.ttf',
    bold: 'Medium.ttf',
    italics: 'Regular.ttf',
    bolditalics: 'Medium.ttf',
  },
});
// A file contains only what the app puts into it, so nothing has to be fetched or read for it.
pdfMaker.setUrlAccessPolicy(() => false);

export { pdfMaker };

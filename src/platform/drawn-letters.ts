import { Font, jsPDF } from 'jspdf';

/** A letter with its signs, and those that melt into it: the device's fonts shape them together. */
const syllable =
  /[\u0600-\u06ff]+|(?:\P{M}\p{M}*[\u094d\u09cd\u0a4d\u0acd\u0b4d\u0bcd\u0c4d\u0ccd\u0d4d]\u200d?)*\P{M}\p{M}*|\p{M}+/gu;

/** Our tables are in Helvetica alone: these fonts give their places to the drawn letters, 223 in each. */
const fonts = ['courier', 'times'].flatMap(name =>
  ['normal', 'bold', 'italic', 'bolditalic'].map(style => ({ name, style })),
);
const places = 223;

/** Until it is written, a private character stands for each syllable. */
const first = 0xe000;
const placeOf = (letter: string): number => letter.charCodeAt(0) - first;
const ofFont = (_: unknown, font: number): string =>
  [font * places, (font + 1) * places - 1].map(place => String.fromCharCode(first + place)).join('-');
/** What one font writes without a break: all have the blank. */
const runs = new RegExp([...fonts.map(ofFont).map(own => `[${own}][${own} ]*`), '[^\ue000-\uf8ff]+'].join('|'), 'g');

/** In pixels: sharp on paper, with room for the signs around a letter. */
const size = 100;
const above = 110;
const height = 160;
const beside = 12;

interface Letter {
  text: string;
  width: number;
  /** What a PDF reader does to show it. */
  drawing: string;
}

/**
 * For what the fonts of a PDF lack: each syllable is drawn once, by the device's own fonts, and the document gets these
 * drawings as fonts. Answers what turns a text into one that this document can measure and write.
 */
export function drawnLetters(pdf: jsPDF): (text: string) => string {
  const pen = globalThis.OffscreenCanvas && new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });
  if (!pen) return text => text.replace(/./gsu, '?');
  const letters: Letter[] = [];
  const known = new Map<string, string>();
  const measures = ['bold', 'italic', 'normal'].map(
    style => pdf.setFont('helvetica', style).getFont().metadata.Unicode.widths as Record<string, number>,
  );
  const add = (text: string): string => {
    if (letters.length === fonts.length * places) return '?';
    const letter = draw(pen, text);
    // Messengers put invisible marks around phone numbers.
    if (!letter.width) return '';
    const code = first + letters.push(letter) - 1;
    for (const widths of measures) widths[code] = (letter.width / size) * widths['fof'];
    return String.fromCharCode(code);
  };
  pdf.internal.events.subscribe('putFont', (event: PutFont) => {
    const { fontName, fontStyle } = event.font;
    const font = fonts.findIndex(({ name, style }) => name === fontName && style === fontStyle);
    const own = letters.slice(font * places, (font + 1) * places);
    if (font >= 0 && own.length) putLetters(event, own);
  });
  writeInRuns(pdf);
  return text =>
    text.replace(syllable, part => {
      const letter = known.get(part) ?? add(part);
      known.set(part, letter);
      return letter;
    });
}

const hex = (code: number, digits: number): string => code.toString(16).padStart(digits, '0');

function draw(pen: OffscreenCanvasRenderingContext2D, text: string): Letter {
  const font = `${size}px sans-serif`;
  pen.font = font;
  const width = Math.round(pen.measureText(text).width);
  const bytes = Math.ceil((width + 2 * beside) / 8);
  // A new width empties the canvas, and it forgets the font.
  Object.assign(pen.canvas, { width: bytes * 8, height });
  pen.font = font;
  pen.fillText(text, beside, above);
  const { data } = pen.getImageData(0, 0, bytes * 8, height);
  const picture = new Uint8Array(bytes * height);
  for (let pixel = 0; pixel < picture.length * 8; pixel++) {
    if (data[pixel * 4 + 3] > 127) picture[pixel >> 3] |= 128 >> (pixel & 7);
  }
  const bottom = above - height;
  const drawing = `${width} 0 ${-beside} ${bottom} ${bytes * 8 - beside} ${above} d1
${bytes * 8} 0 0 ${height} ${-beside} ${bottom} cm
BI /W ${bytes * 8} /H ${height} /IM true /D [1 0] /F /AHx ID ${Array.from(picture, byte => hex(byte, 2)).join('')}>
EI
`;
  return { text, width, drawing };
}

/** A line goes on in another font where that one has the letters. */
function writeInRuns(pdf: jsPDF): void {
  const write = pdf.text.bind(pdf);
  pdf.text = (text, x, y, options, ...rest) => {
    const lines = [text].flat();
    if (!/[\ue000-\uf8ff]/.test(lines.join(''))) return write(text, x, y, options, ...rest);
    const { fontName, fontStyle } = pdf.getFont();
    const shift = { right: 1, center: 0.5 }[options?.align as string] ?? 0;
    lines.forEach((line, row) => {
      let left = x - pdf.getTextWidth(line) * shift;
      for (const run of line.match(runs) ?? []) {
        const width = pdf.getTextWidth(run);
        const { name, style } = fonts[Math.floor(placeOf(run) / places)] ?? { name: fontName, style: fontStyle };
        const codes = run.replace(/[\ue000-\uf8ff]/g, letter => String.fromCharCode(33 + (placeOf(letter) % places)));
        pdf.setFont(name, style);
        write(codes, left, y + row * pdf.getLineHeight());
        pdf.setFont(fontName, fontStyle);
        left += width;
      }
    });
    return pdf;
  };
}

interface PutFont {
  font: Font & { isAlreadyPutted?: boolean };
  out(text: string): void;
  newObject(): number;
  putStream(stream: { data: string; filters: string[]; objectId: number }): void;
}

function putLetters({ font, out, newObject, putStream }: PutFont, letters: Letter[]): void {
  const put = (data: string): string => {
    const objectId = newObject();
    putStream({ data, filters: ['FlateEncode'], objectId });
    out('endobj');
    return `${objectId} 0 R`;
  };
  const all = [{ text: ' ', width: 27.8, drawing: '27.8 0 d0' }, ...letters];
  const names = all.map((_, place) => `/g${place}`);
  const drawings = all.map(({ drawing }, place) => `${names[place]} ${put(drawing)}`);
  // So that readers can search and copy them.
  const utf16 = (text: string): string => text.replace(/[^]/g, unit => hex(unit.charCodeAt(0), 4));
  const texts = all.map(({ text }, place) => `1 beginbfchar <${hex(32 + place, 2)}> <${utf16(text)}> endbfchar`);
  const unicode = put(`/CIDInit /ProcSet findresource begin 12 dict begin begincmap /CMapType 2 def
1 begincodespacerange <00> <ff> endcodespacerange
${texts.join('\n')}
endcmap end end`);
  font.objectNumber = newObject();
  out(`<< /Type /Font /Subtype /Type3 /FontBBox [0 0 0 0] /FontMatrix [${1 / size} 0 0 ${1 / size} 0 0]
/FirstChar 32 /LastChar ${31 + all.length} /Widths [${all.map(({ width }) => width).join(' ')}]
/Encoding << /Differences [32 ${names.join(' ')}] >> /CharProcs << ${drawings.join(' ')} >>
/Resources << >> /ToUnicode ${unicode} >>
endobj`);
  font.isAlreadyPutted = true;
}

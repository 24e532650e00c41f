import type { jsPDF } from 'jspdf';

/** A letter with its combining marks, or a whole Arabic word, whose letters change their widths when joined. */
const letters = /[\u0600-\u06ff]+|.[\p{M}\u200c\u200d]*/gsu;

/**
 * The private-use characters that stand in for these letters, so that jsPDF can measure and wrap the text. The letters
 * themselves are drawn when a line is written.
 */
const first = 0xe000;
const places = 0xf8ff - first;
const standIns = /[\ue000-\uf8ff]/g;

/** Pixels per point, enough to look sharp on paper. */
const pixels = 3;

/**
 * Lets a PDF show letters that its fonts lack: a line with such letters becomes a picture, drawn with the device's
 * fonts. Returns a function that replaces these letters in a text with stand-ins that this document can measure and
 * write.
 */
export function drawnLetters(pdf: jsPDF): (text: string) => string {
  const pen = globalThis.document?.createElement('canvas').getContext('2d');
  if (!pen) return text => text.replace(/./gsu, '?');
  const known = new Map<string, string>();
  const texts: string[] = [];
  const measures = ['bold', 'italic', 'normal'].map(
    style => pdf.setFont('helvetica', style).getFont().metadata.Unicode.widths as Record<string, number>,
  );
  const add = (letter: string): string => {
    if (texts.length > places) return '?';
    pen.font = '100px sans-serif';
    const width = pen.measureText(letter).width / 100;
    // Drops characters without a width, such as the invisible marks that messengers put around phone numbers.
    if (!width) return '';
    const code = first + texts.push(letter) - 1;
    for (const widths of measures) widths[code] = width * widths['fof'];
    return String.fromCharCode(code);
  };

  const write = pdf.text.bind(pdf);
  pdf.text = (text, x, y, options, ...rest) => {
    const lines = [text].flat();
    if (lines.join('').search(standIns) < 0) return write(text, x, y, options, ...rest);
    const size = pdf.getFontSize();
    lines.forEach((line, row) => {
      const width = pdf.getTextWidth(line);
      const left = x - width * ({ right: 1, center: 0.5 }[options?.align as string] ?? 0);
      const full = line.replace(standIns, letter => texts[letter.charCodeAt(0) - first]);
      // The picture is larger than the line, since marks may stick out on all sides.
      Object.assign(pen.canvas, { width: (width + size) * pixels, height: 2 * size * pixels });
      pen.scale(pixels, pixels);
      pen.font = `${pdf.getFont().fontStyle} ${size}px Helvetica, Arial, sans-serif`;
      pen.fillStyle = pdf.getTextColor();
      pen.textAlign = 'center';
      pen.fillText(full, (width + size) / 2, 1.3 * size, width);
      const top = y + row * pdf.getLineHeight() - 1.3 * size;
      // The name lets jsPDF store repeated texts once. By default it compares checksums, which two pictures may share.
      const name = [pen.font, pen.fillStyle, full].join();
      pdf.addImage(pen.canvas, 'PNG', left - size / 2, top, width + size, 2 * size, name, 'FAST');
    });
    return pdf;
  };
  return text =>
    text.replace(letters, letter => {
      const standIn = known.get(letter) ?? add(letter);
      known.set(letter, standIn);
      return standIn;
    });
}

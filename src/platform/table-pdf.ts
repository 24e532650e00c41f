import { jsPDF } from 'jspdf';
import { autoTable, RowInput, UserOptions } from 'jspdf-autotable';
import { getFormatDt } from './dates';
import { drawnLetters } from './drawn-letters';

export interface TablePdf {
  orientation: 'p' | 'l';
  head: RowInput[];
  /** A row with a single text is highlighted as the heading of the rows below it. */
  body: RowInput[];
  columnStyles?: UserOptions['columnStyles'];
  title: string;
  /** The period's start and end are printed on the right, under the title, and the note on the left. */
  from: string;
  to: string;
  note: string;
  company: string;
  /** The user's name; when empty, the footer has the time alone. */
  printedBy: string;
}

/** Characters that a PDF's standard fonts lack. They have Latin letters and the punctuation that phones insert. */
const others = /[^\n -ÿ‘’“”–—…•€]+/g;

/** Adds blanks to long words such as web addresses, so that they can wrap and don't squeeze the columns beside them. */
const breakable = (text: string): string => text.replace(/\S{30}(?=\S)/g, '$& ');

/**
 * Prints a table on A4 pages, with the company and the title above and the page count below. All lengths are in points.
 */
export function tablePdf(table: TablePdf): Blob {
  const pdf = new jsPDF({ orientation: table.orientation, unit: 'pt', format: 'a4', compress: true });
  const drawn = drawnLetters(pdf);
  const printable = (text: string): string => text.replaceAll('₹', 'Rs.').replace(others, drawn);
  autoTable(pdf, {
    head: table.head,
    body: table.body,
    columnStyles: table.columnStyles,
    startY: 115,
    margin: { top: 115, right: 10, bottom: 30, left: 10 },
    theme: 'grid',
    rowPageBreak: 'avoid',
    headStyles: { fillColor: '#4d2c7e', lineColor: 255, lineWidth: 1 },
    alternateRowStyles: { fillColor: [230, 227, 227] },
    bodyStyles: { cellPadding: 0 },
    didParseCell: ({ section, row, cell }) => {
      cell.text = cell.text.map(text => breakable(printable(text)));
      if (section !== 'body') return;
      const texts = Object.values(row.cells).map(held => held.text.join(''));
      if (texts[5] === '') cell.styles.textColor = 0;
      if (texts.filter(Boolean).length === 1) {
        Object.assign(cell.styles, { fillColor: '#ece3ff', fontStyle: 'normal', halign: 'center', textColor: 0 });
      }
    },
  });
  const printed = printTime(new Date());
  const pages = pdf.getNumberOfPages();
  for (let page = 1; page <= pages; page++) {
    pdf.setPage(page);
    heading(pdf, table, printable);
    footer(
      pdf,
      table,
      printable(`Printed ${table.printedBy && `by ${table.printedBy} `}on ${printed}`),
      `Page ${page} of ${pages}`,
    );
  }
  return pdf.output('blob');
}

function heading(pdf: jsPDF, table: TablePdf, printable: (text: string) => string): void {
  const width = pdf.internal.pageSize.getWidth();
  pdf.setFont('helvetica', 'normal').setTextColor(0).setFontSize(12);
  pdf.text(printable(table.company), width / 2, 45, { align: 'center' });
  pdf.setFontSize(15).setTextColor(87, 50, 143);
  pdf.text(printable(table.title), width - 20, 65, { align: 'right' });
  pdf.setFontSize(10).setTextColor(0);
  pdf.text(printable(table.from), width - 110, 90, { align: 'right' });
  pdf.text(printable(table.to), width - 20, 90, { align: 'right' });
  pdf.text(printable(table.note), 10, 105);
}

function footer(pdf: jsPDF, table: TablePdf, printed: string, count: string): void {
  const { getWidth, getHeight } = pdf.internal.pageSize;
  pdf.setFont('helvetica', 'italic').setFontSize(9);
  pdf.text(printed, 10, getHeight() - 15);
  pdf.text(count, table.orientation === 'l' ? 820 : getWidth() - 30, getHeight() - 10, { align: 'right' });
}

/** 05-JAN-2026 9:7:3 AM */
function printTime(at: Date): string {
  const time = [at.getHours() % 12 || 12, at.getMinutes(), at.getSeconds()].join(':');
  return `${getFormatDt(at)} ${time} ${at.getHours() < 12 ? 'AM' : 'PM'}`;
}

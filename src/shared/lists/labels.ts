import { grouped } from '../../platform/money';
import { Column } from '../table/column';

const place: Column = { heading: 'Sno' };
const column = (heading: string, show: string): Column => ({ heading, show });
const number = (heading: string, show: string): Column => ({ heading, show, number: true });
const amount = (heading: string, name: string): Column => ({ heading, show: row => grouped(row[name]), number: true });

const layouts: Record<string, Column[] | undefined> = {
  Cashcard: [
    column('Card No', 'NAME'),
    number('Phno', 'PHNO'),
    column('Name', 'CARDHOLDER'),
    amount('Amount', 'AMT'),
    amount('Bal', 'BAL'),
  ],
  'View Orders': [place, column('Date', 'REQDT'), column('Bill No', 'REQBL')],
  'Select Station': [place, column('Station', 'STATION')],
  'Select State': [place, column('State', 'STATE')],
  'Select User': [place, column('User', 'ENTUSR')],
  'Select MAINTYPE': [place, column('Main Type', 'FIELDNM')],
  'Select Beat': [place, column('Beat', 'BEATNM')],
  'Select Project / Department': [place, column('Project', 'PARTY')],
  'Select Party': [place, column('Party', 'PARTY')],
  'Select Bank': [column('Bank', 'PARTY'), column('Card', 'CARDNAME')],
  'Select Lot/Batch': [column('Lot/Batch', 'LOTNO'), column('Expiry', 'EXPIRYDT'), column('Remark', 'REM')],
};

/** The columns of a list, by its label. A list without a layout shows the columns that its opener searches. */
export const shownColumns = (label: string, searched: string[] = []): Column[] =>
  layouts[label] ?? searched.map(name => column(name, name));

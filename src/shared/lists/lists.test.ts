import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular';
import { AnyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { ListsPage } from './lists.page';

const cols = ['NAME', 'ALTCODE', 'SAVICTG'];
const menu = (): AnyRow[] => [
  { NAME: 'Tea', ALTCODE: 'T1', SAVICTG: 'Ab12', CCODE: 'C1' },
  { NAME: 'Tea, green', ALTCODE: 'T12', SAVICTG: '', CCODE: 'C2', MYCOUNT: 9 },
  { NAME: null, ALTCODE: '', SAVICTG: null, CCODE: 'C3' },
];

describe('the list picker', () => {
  const dismiss = vi.fn();

  function open(inputs: Partial<ListsPage>, disable_quantity = 'N') {
    dismiss.mockClear();
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), { provide: IonModalToken, useValue: { dismiss } }],
    });
    TestBed.inject(UserService).gentbl_online_data = [{ TYPE: 'QUANTITY DISABLE SALE ORDER', NAME: disable_quantity }];
    const fixture = TestBed.createComponent(ListsPage);
    Object.assign(fixture.componentInstance, inputs);
    fixture.detectChanges();
    fixture.componentInstance.ionViewDidEnter();
    const page = fixture.nativeElement as HTMLElement;
    const rows = () => {
      fixture.detectChanges();
      return [...page.querySelectorAll<HTMLElement>('tbody tr, .item .row')];
    };
    const search = (text: string) => {
      const field = page.querySelector('input') as HTMLInputElement;
      field.value = text;
      field.dispatchEvent(new Event('input'));
    };
    const counts = () => rows().map(row => row.querySelector('.badge')?.textContent ?? '');
    return { page, rows, search, counts };
  }

  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it.each([
    ['the columns of its label', 'Select Beat', ['BEATNM'], { BEATNM: 'North' }, 'Sno Beat', '1 North'],
    ['the given columns if its label has none', 'Select Depot', ['LOTNO'], { LOTNO: '7', SNO: '1' }, 'LOTNO', '7'],
    [
      'the columns of its label if none are given',
      'Select MAINTYPE',
      undefined,
      { FIELDNM: 'Pump' },
      'Sno Main Type',
      '1 Pump',
    ],
  ])('shows and searches %s', (_, pageLabel, searched, row, heads, cells) => {
    const { page, rows, search } = open({ pageLabel, cols: searched, list: [row, row] });
    const texts = (selector: string, from: HTMLElement) =>
      [...from.querySelectorAll(selector)].map(cell => cell.textContent.trim()).join(' ');
    expect(texts('th', page)).toBe(heads);
    expect(texts('td', rows()[0])).toBe(cells);
    search('nothing like it');
    vi.advanceTimersByTime(1100);
    expect(rows()).toHaveLength(2);
    vi.advanceTimersByTime(100);
    expect(rows()).toHaveLength(0);
    expect(page.querySelector('ion-header')?.textContent).toContain('(0)');
    search(cells.split(' ').at(-1)?.toUpperCase() ?? '');
    vi.runAllTimers();
    rows()[1].click();
    expect(dismiss).toHaveBeenCalledWith([row]);
  });

  it('searches plain texts without a delay', () => {
    const { rows, search } = open({ pageLabel: 'Annexure', annexure: 'Y', list: ['Form A', 'Form B'] });
    search('b');
    expect(rows().map(row => row.textContent.trim())).toEqual(['Form B']);
    rows()[0].click();
    expect(dismiss).toHaveBeenCalledWith(['Form B']);
  });

  it('counts the items on the order and each pick, by tap or by code', () => {
    const list = menu();
    const { page, rows, search, counts } = open({
      pageLabel: 'Select Menu Item',
      cols,
      list,
      sellist: [{ NAME: 'Tea', QNTY: '2' }],
    });
    expect(counts()).toEqual(['2', '', '']);
    rows()[0].click();
    rows()[1].click();
    search('T1');
    vi.runAllTimers();
    expect(counts()).toEqual(['4', '1', '']);
    page.querySelector<HTMLElement>('.main-action')?.click();
    expect(dismiss).toHaveBeenCalledWith([list[0], list[1], list[0]]);
  });

  it('adds items by their codes and Enter', () => {
    const list = menu();
    const { page, search, counts } = open({ pageLabel: 'Select Menu Item', cols, list });
    const field = page.querySelector('input') as HTMLInputElement;
    document.body.append(page);
    field.focus();
    for (const code of ['T1', 'T12', 'T1']) {
      search(code);
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
      expect([field.value, document.activeElement]).toEqual(['', field]);
    }
    expect(counts()).toEqual(['2', '1', '']);
  });

  it('adds each item only once if quantities are disabled', () => {
    const list = menu();
    const { page, rows, counts } = open({ pageLabel: 'Select Menu Item', cols, list }, 'Y');
    rows()[0].click();
    rows()[0].click();
    expect(counts()).toEqual(['1', '', '']);
    page.querySelector<HTMLElement>('.main-action')?.click();
    expect(dismiss).toHaveBeenCalledWith([list[0]]);
  });

  it('closes at once with the item whose barcode it was opened with', () => {
    const list = menu();
    open({ pageLabel: 'Select Menu Item', cols, list, colValue: 'aB12' });
    expect(dismiss).toHaveBeenCalledWith([list[0]]);
  });

  it('closes without a choice on F1', () => {
    open({ pageLabel: 'Select Beat', list: [] });
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'F1' }));
    expect(dismiss).toHaveBeenCalledExactlyOnceWith(undefined);
  });
});

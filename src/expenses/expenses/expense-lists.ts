import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, Observable } from 'rxjs';
import { filled } from '../../platform/form';
import { changedParties } from '../../session/offline/newer-here';
import { PartyMaster } from '../../session/party-master';
import { GentblRow } from '../../session/rows';
import { CollectionSequenceRow, ExpenseListReply, ExpenseListRow } from '../../session/rows/expenses';
import { AppStorage } from '../../session/storage';
import { Pickers } from '../../shared/picker/pickers.service';
import { AskedLists } from '../../shared/request/asked-lists';

/** What the form lets its user choose from. */
@Injectable()
export class ExpenseLists extends AskedLists {
  private readonly pickers = inject(Pickers);
  private readonly parties = inject(PartyMaster);
  private readonly storage = inject(AppStorage);
  private asked = 0;
  private readonly answered = new Map<() => unknown, number>();

  /** The user's earlier entries; nothing until they have come. */
  private expense_view?: ExpenseListRow[];
  /** The series in which collections are counted, likewise, and the chosen one's name. */
  collection_sequence?: CollectionSequenceRow[];
  seq_name = '';

  get ctg(): GentblRow[] {
    return this.user.filter_gentbl('EXPENSE CTG');
  }
  get transport(): GentblRow[] {
    return this.user.filter_gentbl('TRAVEL RATE');
  }
  get allow_expense_tranport(): boolean {
    const [field] = this.user.filter_gentbl('EXPENSE FIELDS VISIBILITY');
    return field?.NAME !== 'TRANSPORT' || field.PRODISC === 'Y';
  }

  load(): void {
    void this.View_expense();
    void this.getmaxno();
    void this.getparties();
  }

  private readonly View_expense = (): Promise<void> => {
    const request = this.user.p_service<ExpenseListReply | null>('expense_view.php').pipe(map(answer => answer ?? {}));
    return this.take<ExpenseListReply>(this.View_expense, request, ({ EXPENSE, MESSAGE }) => {
      if (!EXPENSE) this.user.showtoast(MESSAGE ?? '');
      this.expense_view = EXPENSE ?? this.expense_view ?? [];
    });
  };

  /** Each saved collection uses up a number, so the next ones are asked for after every save. */
  private readonly getmaxno = async (): Promise<void> => {
    const rows = this.counted;
    if (!rows.length) return;
    const fields = filled({ sequence: JSON.stringify(rows) });
    const request = this.user.p_service<CollectionSequenceRow[] | null>('expense_sequence.php', fields);
    await this.take(this.getmaxno, request.pipe(map(answer => answer ?? [])), answer => {
      this.collection_sequence = answer;
      if (answer.length === 1) this.seq_name = answer[0].NAME ?? '';
    });
  };

  private get counted(): GentblRow[] {
    return this.user.expense_colyn === 'Y' ? this.user.filter_gentbl('EXPENSE COLLECTION SEQUENCE') : [];
  }

  /** An answer that is late takes the place of no newer one. */
  protected override take<T>(ask: () => unknown, request: Observable<T>, keep: (answer: T) => void): Promise<void> {
    const turn = ++this.asked;
    return super.take(ask, request, answer => {
      if (turn < (this.answered.get(ask) ?? 0)) return;
      this.answered.set(ask, turn);
      keep(answer);
    });
  }

  /** Who needs a list that hasn't come asks for it again. */
  async earlierEntries(): Promise<ExpenseListRow[] | undefined> {
    if (!this.expense_view) await this.View_expense();
    return this.expense_view;
  }

  async sequences(): Promise<CollectionSequenceRow[] | undefined> {
    if (!this.collection_sequence) await this.getmaxno();
    return this.counted.length ? this.collection_sequence : [];
  }

  /** The number that the next collection of the chosen sequence gets. */
  get sequence_no(): string {
    const row = this.collection_sequence?.find(({ NAME }) => NAME === this.seq_name);
    return row ? `${row.NAME}-${this.user.varUsr}-${row.BLNO}` : '';
  }

  async pickSequence(): Promise<void> {
    const rows = (this.collection_sequence ?? []).map(({ NAME }) => ({ NAME }));
    this.seq_name = (await this.pickers.value('seq', rows))?.NAME ?? this.seq_name;
  }

  /** The party master lies on the device; a device that holds none gets it here, or where its user looks for a party. */
  private async getparties(): Promise<void> {
    if ((await this.parties.read()).rows.length) return;
    const answer = await firstValueFrom(this.user.callpartyList()).catch(() => undefined);
    if (answer === undefined) return;
    const rows = Array.isArray(answer) ? [] : (answer?.data ?? []);
    void this.storage.set('PARTYLIST', (await changedParties(this.storage))(rows));
    if (!rows.length && !Array.isArray(answer)) {
      this.user.showtoast('Party master not found. Please contact Brennick.');
    }
  }
}

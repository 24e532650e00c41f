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

/** The lists from which users choose in the expense form. */
@Injectable()
export class ExpenseLists extends AskedLists {
  private readonly pickers = inject(Pickers);
  private readonly parties = inject(PartyMaster);
  private readonly storage = inject(AppStorage);
  private asked = 0;
  private readonly answered = new Map<() => unknown, number>();

  /** The user's earlier entries; undefined until they are loaded. */
  private expense_view?: ExpenseListRow[];
  /** The sequences that number collections; undefined until they are loaded. `seq_name` names the chosen one. */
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

  /** Loads the next number of each sequence. Each saved collection uses one, so this is repeated after every save. */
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

  /** Ignores a late response if a newer one for the same list has already arrived. */
  protected override take<T>(ask: () => unknown, request: Observable<T>, keep: (answer: T) => void): Promise<void> {
    const turn = ++this.asked;
    return super.take(ask, request, answer => {
      if (turn < (this.answered.get(ask) ?? 0)) return;
      this.answered.set(ask, turn);
      keep(answer);
    });
  }

  /** Returns the list, and loads it again if it hasn't arrived yet. */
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

  /** Loads the party master if the device has none. If this fails, the party picker tries again. */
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

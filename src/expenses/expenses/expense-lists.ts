import { inject, Injectable } from '@angular/core';
import { Observable, Subscription } from 'rxjs';
import { filled } from '../../platform/form';
import { PartyMaster } from '../../session/party-master';
import { GentblRow } from '../../session/rows';
import { CollectionSequenceRow, ExpenseListReply, ExpenseListRow } from '../../session/rows/expenses';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Pickers } from '../../shared/picker/pickers.service';

/** What the form lets its user choose from. The form works without those that could not be loaded. */
@Injectable()
export class ExpenseLists {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  private readonly parties = inject(PartyMaster);
  private readonly storage = inject(AppStorage);
  private readonly asked = new Map<string, Subscription>();

  /** The user's earlier entries. */
  expense_view: ExpenseListRow[] = [];
  /** The series in which collections are counted, and the chosen one's name. */
  collection_sequence: CollectionSequenceRow[] = [];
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
    this.View_expense();
    this.getmaxno();
    void this.getparties();
  }

  private View_expense(): void {
    this.ask(this.user.p_service<ExpenseListReply | null>('expense_view.php'), 'expenses', answer => {
      if (answer?.EXPENSE) this.expense_view = answer.EXPENSE;
      else this.user.showtoast(answer?.MESSAGE ?? '');
    });
  }

  /** Each saved collection uses up a number, so the next ones are asked for after every save. */
  private getmaxno(): void {
    const rows = this.user.filter_gentbl('EXPENSE COLLECTION SEQUENCE');
    if (this.user.expense_colyn !== 'Y' || !rows.length) return;
    const request = this.user.p_service<CollectionSequenceRow[] | null>(
      'expense_sequence.php',
      filled({ sequence: JSON.stringify(rows) }),
    );
    this.ask(request, 'sequences', answer => {
      if (!answer) return;
      this.collection_sequence = answer;
      if (answer.length === 1) this.seq_name = answer[0].NAME ?? '';
    });
  }

  /** The newest answer counts; a failure is nothing that the user must know of. */
  private ask<T>(request: Observable<T>, what: string, show: (answer: T) => void): void {
    this.asked.get(what)?.unsubscribe();
    this.asked.set(what, request.subscribe({ next: show, error: () => undefined }));
  }

  /** The number that the next collection of the chosen sequence gets. */
  get sequence_no(): string {
    const row = this.collection_sequence.find(({ NAME }) => NAME === this.seq_name);
    return row ? `${row.NAME}-${this.user.varUsr}-${row.BLNO}` : '';
  }

  async pickSequence(): Promise<void> {
    const rows = this.collection_sequence.map(({ NAME }) => ({ NAME }));
    this.seq_name = (await this.pickers.value('seq', rows))?.NAME ?? this.seq_name;
  }

  /** The party master lies on the device; a device that holds none gets it here. */
  private async getparties(): Promise<void> {
    if ((await this.parties.read()).rows.length) return;
    this.ask(this.user.callpartyList(), 'parties', answer => {
      const rows = Array.isArray(answer) ? [] : (answer?.data ?? []);
      void this.storage.set('PARTYLIST', rows);
      if (!rows.length && !Array.isArray(answer)) {
        this.user.showtoast('Party master not found. Please contact Brennick.');
      }
    });
  }
}

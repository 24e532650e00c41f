import { Injectable } from '@angular/core';
import { pairs } from '../../platform/form';
import { ComplaintChoiceList, ComplaintFieldRow } from '../../session/rows/complaints';
import { AwaitedLists } from '../awaited-lists';

type FillIn = (fields: ComplaintFieldRow[]) => void;
const nothing: FillIn = () => undefined;

/** The company's own questions about complaints, with the answers of the complaint on the form. */
@Injectable()
export class ComplaintDetails extends AwaitedLists {
  private questions?: ComplaintFieldRow[];
  private fillIn = nothing;

  /** Undefined until the questions are loaded. */
  flex_arr?: ComplaintFieldRow[];
  comdet_list?: ComplaintChoiceList[];

  get isAsked(): boolean {
    return this.user.app_type === 'COMPLAINT' && this.user.comdetail_allowed === 'Y';
  }

  async load(): Promise<void> {
    if (this.isAsked) await Promise.all([this.asked(), this.choices()]);
  }

  /** Returns the questions, without which no complaint can be saved, or undefined if they can't be loaded. */
  readonly asked = () => this.arrived(() => this.flex_arr, this.askQuestions);
  readonly choices = () => this.arrived(() => this.comdet_list, this.askChoices);

  private readonly askQuestions = (): Promise<void> => {
    const request = this.user.get_gentfield<ComplaintFieldRow[]>(pairs({ type: 'COMPLAINREG' }));
    return this.take(this.askQuestions, request, questions => {
      this.questions = Array.isArray(questions) ? questions : [];
      this.answer(this.fillIn);
    });
  };

  private readonly askChoices = (): Promise<void> =>
    this.take(this.askChoices, this.user.get_comdetail(), lists => {
      this.comdet_list = Array.isArray(lists) ? (lists as ComplaintChoiceList[]) : [];
    });

  /** Starts with empty answers. `fillIn` adds those that a complaint brings, as soon as the questions are loaded. */
  answer(fillIn = nothing): void {
    this.fillIn = fillIn;
    if (!this.questions) return;
    this.flex_arr = structuredClone(this.questions);
    fillIn(this.flex_arr);
  }
}

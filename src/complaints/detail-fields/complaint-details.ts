import { inject, Injectable } from '@angular/core';
import { pairs } from '../../platform/form';
import { ComplaintChoiceList, ComplaintFieldRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';

type FillIn = (fields: ComplaintFieldRow[]) => void;
const nothing: FillIn = () => undefined;

/** The company's own questions about complaints, with the answers of the complaint on the form. */
@Injectable()
export class ComplaintDetails {
  private readonly user = inject(UserService);
  private questions?: ComplaintFieldRow[];
  private fillIn = nothing;

  /** None until the questions are here. */
  flex_arr?: ComplaintFieldRow[];
  comdet_list: ComplaintChoiceList[] = [];

  get isAsked(): boolean {
    return this.user.app_type === 'COMPLAINT' && this.user.comdetail_allowed === 'Y';
  }

  async load(): Promise<void> {
    if (this.isAsked) await Promise.all([this.askQuestions(), this.askChoices()]);
  }

  private readonly askQuestions = async (): Promise<void> => {
    const request = this.user.get_gentfield<ComplaintFieldRow[]>(pairs({ type: 'COMPLAINREG' }));
    const questions = await answerOf(this.user, request, this.askQuestions);
    if (!Array.isArray(questions)) return;
    this.questions = questions;
    this.answer(this.fillIn);
  };

  private readonly askChoices = async (): Promise<void> => {
    const lists = await answerOf(this.user, this.user.get_comdetail(), this.askChoices);
    if (Array.isArray(lists)) this.comdet_list = lists as ComplaintChoiceList[];
  };

  /** Begins anew, with the answers that a complaint brings; they wait for the questions. */
  answer(fillIn = nothing): void {
    this.fillIn = fillIn;
    if (!this.questions) return;
    this.flex_arr = structuredClone(this.questions);
    fillIn(this.flex_arr);
  }
}

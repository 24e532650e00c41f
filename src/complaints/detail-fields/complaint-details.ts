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

  readonly load = async (): Promise<void> => {
    const { user } = this;
    if (!this.isAsked) return;
    const [questions, lists] = await Promise.all([
      answerOf(user, user.get_gentfield<ComplaintFieldRow[]>(pairs({ type: 'COMPLAINREG' })), this.load),
      answerOf(user, user.get_comdetail(), this.load),
    ]);
    if (Array.isArray(lists)) this.comdet_list = lists as ComplaintChoiceList[];
    if (!Array.isArray(questions)) return;
    this.questions = questions;
    this.answer(this.fillIn);
  };

  /** Begins anew, with the answers that a complaint brings; they wait for the questions. */
  answer(fillIn = nothing): void {
    this.fillIn = fillIn;
    if (!this.questions) return;
    this.flex_arr = structuredClone(this.questions);
    fillIn(this.flex_arr);
  }
}

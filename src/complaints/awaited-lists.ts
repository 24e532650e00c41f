import { Observable } from 'rxjs';
import { AskedLists } from '../shared/request/asked-lists';

/** Lists that a save or a picker needs. Until the server has answered, a list is undefined, and not empty. */
export abstract class AwaitedLists extends AskedLists {
  private readonly running = new Map<() => unknown, Promise<void>>();

  protected override async take<T>(
    ask: () => unknown,
    request: Observable<T>,
    keep: (answer: T) => void,
  ): Promise<void> {
    const answered = super.take(ask, request, keep);
    this.running.set(ask, answered);
    await answered;
    if (this.running.get(ask) === answered) this.running.delete(ask);
  }

  /** Returns a list once it is loaded: waits for a running request, or sends a new one if there is none. */
  protected async arrived<T>(held: () => T | undefined, ask: () => Promise<void>): Promise<T | undefined> {
    if (held() === undefined) await (this.running.get(ask) ?? ask());
    return held();
  }
}

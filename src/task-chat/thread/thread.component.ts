import { ChangeDetectionStrategy, Component, ElementRef, inject, input, NgZone, output } from '@angular/core';
import { noPicture } from '../../shared/user-picture';
import { ChatDayGroup, ChatMessageRow } from '../records';
import { nameColour } from '../../platform/name-colour';
import { MarkupDirective } from './markup.directive';

const holdTime = 800;
/** A finger that moved this far scrolls. */
const holdReach = 10;

/**
 * A task's messages by day. A thread has thousands of them and stands whole in the page, so a message is plain
 * elements without listeners: clicks are caught here for all of them.
 */
@Component({
  selector: 'app-thread',
  templateUrl: './thread.component.html',
  styleUrl: './thread.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MarkupDirective],
  host: { '(click)': 'pressed($event)', '(dblclick)': 'quote($event)' },
})
export class ThreadComponent {
  readonly days = input.required<ChatDayGroup[]>();
  readonly waiting = input(false);
  readonly reader = input.required<string>();
  /** Left out where the thread shows no pictures. */
  readonly pictures = input<Map<string, string>>();
  readonly plain = input(false);
  readonly heading = input.required<(day: ChatDayGroup) => string>();

  readonly quoted = output<ChatMessageRow>();
  readonly asked = output<ChatMessageRow>();

  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly noPicture = noPicture;
  protected readonly nameColour = nameColour;

  constructor() {
    inject(NgZone).runOutsideAngular(() => this.listenToHolds());
  }

  /** What a day will measure, near enough for the scroll bar until it is drawn. */
  protected height = (day: ChatDayGroup): string => `auto ${56 + day.data.length * 84}px`;

  pressed(event: Event): void {
    const pressed = event.target as HTMLElement;
    if (pressed.closest('.quote')) this.jump(this.messageAt(event)?.TAG_PREFIX_SNO);
    else if (pressed.closest('.sent')) this.tell(this.asked, event);
  }

  quote(event: Event): void {
    if ((event.target as HTMLElement).closest('button')) return;
    this.tell(this.quoted, event);
  }

  private tell(listener: { emit: (message: ChatMessageRow) => void }, event: Event): void {
    const message = this.messageAt(event);
    if (message) listener.emit(message);
    // Both gestures select a word on the way.
    getSelection()?.removeAllRanges();
  }

  private messageAt({ target }: Event): ChatMessageRow | undefined {
    const sno = (target as HTMLElement).closest<HTMLElement>('article')?.dataset['sno'];
    return this.days()
      .flatMap(({ data }) => data)
      .find(({ SNO }) => String(SNO) === sno);
  }

  /** A finger that rests on a message quotes it. */
  private listenToHolds(): void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let start: Touch;
    const drop = (): void => clearTimeout(timer);
    const passive = { passive: true };
    const begin = (event: TouchEvent): void => {
      drop();
      start = event.touches[0];
      if (event.touches.length === 1) timer = setTimeout(() => this.quote(event), holdTime);
    };
    const move = ({ touches: [now] }: TouchEvent): void => {
      if (Math.hypot(now.clientX - start.clientX, now.clientY - start.clientY) > holdReach) drop();
    };
    this.element.addEventListener('touchstart', begin, passive);
    this.element.addEventListener('touchmove', move, passive);
    this.element.addEventListener('touchend', drop, passive);
  }

  /** Shows the message of that number for a moment, if it is in the thread. */
  jump(sno?: string | null): void {
    const message = this.element.querySelector<HTMLElement>(`article[data-sno="${CSS.escape(String(sno))}"]`);
    if (!message) return;
    message.classList.add('highlighted');
    message.focus();
    setTimeout(() => message.classList.remove('highlighted'), 1000);
  }

  showLast(): void {
    this.element.querySelector('section:last-of-type article:last-of-type')?.scrollIntoView({ block: 'end' });
  }
}

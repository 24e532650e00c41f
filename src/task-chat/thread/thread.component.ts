import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  ChangeDetectorRef,
  Component,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  NgZone,
  output,
  signal,
  ViewEncapsulation,
} from '@angular/core';
import { noPicture } from '../../shared/photo/user-picture';
import { ChatDayGroup, ChatMessageRow } from '../records';
import { nameColour } from '../../platform/name-colour';
import { MarkupDirective } from './markup.directive';

/** Only a LOADED thread can be shown as empty. A REFUSED one has no Retry. */
export type ThreadState = 'WAITING' | 'LOADED' | 'FAILED' | 'REFUSED';

/** The number of messages rendered at once: more than a screen shows, and few enough for a slow phone. */
const batch = 60;
/** Milliseconds between two batches, in which the page can react to taps. */
const pause = 50;

/** The index of the day from which on there is at least one batch of messages before the day `end`. */
function batchBefore(days: ChatDayGroup[], end: number): number {
  let messages = 0;
  while (end > 0 && messages < batch) messages += days[--end].data.length;
  return end;
}

const holdTime = 800;
/** Pixels from which on a moving finger scrolls instead of holding a message. */
const holdReach = 10;

/**
 * A task's messages by day. A thread can have thousands of messages, which are all in the page. So they have no
 * listeners of their own: the component's host handles the clicks for all of them.
 */
@Component({
  selector: 'app-thread',
  templateUrl: './thread.component.html',
  styleUrl: './thread.component.scss',
  // Without encapsulation, since the styles also apply to markup in messages and to search hits, which are in no
  // template.
  encapsulation: ViewEncapsulation.None,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MarkupDirective],
  host: { '(click)': 'pressed($event)', '(dblclick)': 'quoteByClicks($event)', '(window:resize)': 'keepLast()' },
})
export class ThreadComponent {
  readonly days = input.required<ChatDayGroup[]>();
  readonly state = input.required<ThreadState>();
  /** The reason why the thread is refused */
  readonly refusal = input('');
  readonly canWrite = input(false);
  /** Whether a message was sent since the thread was loaded. */
  readonly sent = input(false);
  readonly reader = input.required<string>();
  /** Undefined if the thread shows no pictures. */
  readonly pictures = input<Map<string, string>>();
  readonly heading = input.required<(day: ChatDayGroup) => string>();

  readonly quoted = output<ChatMessageRow>();
  readonly asked = output<ChatMessageRow>();
  readonly retried = output();

  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly noPicture = noPicture;
  protected readonly nameColour = nameColour;

  private readonly changes = inject(ChangeDetectorRef);
  private readonly zone = inject(NgZone);
  /**
   * The index of the first day whose messages are rendered. Earlier days are empty placeholders at first, so that the
   * newest messages appear quickly. Later reloads change little and are rendered at once.
   */
  protected readonly firstDrawn = linkedSignal<ChatDayGroup[], number>({
    source: this.days,
    computation: (days, before) => (before?.source.length ? before.value : batchBefore(days, days.length)),
  });

  /**
   * Tells screen readers that a message was sent. The text stays for a second, because the thread may be reloaded before
   * they notice it.
   */
  protected readonly news = signal('');

  constructor() {
    effect(() => {
      if (!this.sent()) return;
      this.news.set('Message sent');
      setTimeout(() => this.news.set(''), 1000);
    });
    afterRenderEffect(() => {
      if (this.firstDrawn() > 0) setTimeout(() => this.firstDrawn.update(day => batchBefore(this.days(), day)), pause);
    });
    // In a long thread the error message would be below the visible part.
    afterRenderEffect(() => {
      if (this.state() === 'FAILED') this.element.querySelector('.banner')?.scrollIntoView({ block: 'end' });
    });
    this.zone.runOutsideAngular(() => this.listenToHolds());
  }

  /** The estimated height of a day, which the scroll bar needs until the day is rendered. */
  protected height = (day: ChatDayGroup): string => `auto ${56 + day.data.length * 84}px`;

  pressed(event: Event): void {
    const pressed = event.target as HTMLElement;
    if (pressed.closest('.quote')) this.jump(this.messageAt(event)?.TAG_PREFIX_SNO);
    else if (pressed.closest('.sent')) this.tell(this.asked, event);
  }

  protected quoteByClicks(event: Event): void {
    // A double click also selects a word.
    getSelection()?.removeAllRanges();
    this.quote(event);
  }

  quote(event: Event): void {
    if ((event.target as HTMLElement).closest('button')) return;
    this.tell(this.quoted, event);
  }

  private tell(listener: { emit: (message: ChatMessageRow) => void }, event: Event): void {
    const message = this.messageAt(event);
    if (message) listener.emit(message);
  }

  private messageAt({ target }: Event): ChatMessageRow | undefined {
    const sno = (target as HTMLElement).closest<HTMLElement>('article')?.dataset['sno'];
    return this.days()
      .flatMap(({ data }) => data)
      .find(({ SNO }) => String(SNO) === sno);
  }

  /** Quotes a message when the user holds a finger on it. */
  private listenToHolds(): void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let start: Touch;
    const drop = (): void => clearTimeout(timer);
    const passive = { passive: true };
    const begin = (event: TouchEvent): void => {
      drop();
      start = event.touches[0];
      if (event.touches.length === 1) timer = setTimeout(() => this.zone.run(() => this.quote(event)), holdTime);
    };
    const move = ({ touches: [now] }: TouchEvent): void => {
      if (Math.hypot(now.clientX - start.clientX, now.clientY - start.clientY) > holdReach) drop();
    };
    this.element.addEventListener('touchstart', begin, passive);
    this.element.addEventListener('touchmove', move, passive);
    this.element.addEventListener('touchend', drop, passive);
    this.element.addEventListener('touchcancel', drop, passive);
  }

  /** Renders the days that are still placeholders, so that the whole thread can be searched. */
  complete(): void {
    this.firstDrawn.set(0);
    this.changes.detectChanges();
  }

  /** Scrolls to the message with this number and highlights it for a moment, if it is in the thread. */
  jump(sno?: string | null): void {
    this.complete();
    const message = this.element.querySelector<HTMLElement>(`article[data-sno="${CSS.escape(String(sno))}"]`);
    if (!message) return;
    message.classList.add('highlighted');
    message.focus();
    setTimeout(() => message.classList.remove('highlighted'), 1000);
  }

  private get last(): Element | null {
    return this.element.querySelector('section:last-of-type article:last-of-type');
  }

  showLast(): void {
    const show = (): void => this.last?.scrollIntoView({ block: 'end' });
    show();
    // Scrolls again after the days around the message have been rendered in their real height.
    setTimeout(show, 100);
  }

  private windowHeight = innerHeight;

  /** Keeps the last message visible above the phone's keyboard, if it was visible before. */
  protected keepLast(): void {
    const [before, now] = [this.windowHeight, innerHeight];
    this.windowHeight = now;
    const isSeen = (this.last?.getBoundingClientRect().top ?? before) < before;
    if (now < before && isSeen) this.showLast();
  }
}

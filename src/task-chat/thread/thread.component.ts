import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  ChangeDetectorRef,
  Component,
  ElementRef,
  inject,
  input,
  linkedSignal,
  NgZone,
  output,
  ViewEncapsulation,
} from '@angular/core';
import { noPicture } from '../../shared/photo/user-picture';
import { ChatDayGroup, ChatMessageRow } from '../records';
import { nameColour } from '../../platform/name-colour';
import { MarkupDirective } from './markup.directive';

/** Only a thread that the service answered can be called empty; one that it refuses has no Retry. */
export type ThreadState = 'WAITING' | 'LOADED' | 'FAILED' | 'REFUSED';

/** Messages drawn at once: more than a screen, and few enough for a slow phone. */
const batch = 60;
/** Between batches the page answers taps. */
const pause = 50;

/** The day from which on there is at least a batch of messages before that end. */
function batchBefore(days: ChatDayGroup[], end: number): number {
  let messages = 0;
  while (end > 0 && messages < batch) messages += days[--end].data.length;
  return end;
}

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
  // Styles reach the messages' own markup and the marks of a search, which no template made.
  encapsulation: ViewEncapsulation.None,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MarkupDirective],
  host: { '(click)': 'pressed($event)', '(dblclick)': 'quoteByClicks($event)', '(window:resize)': 'keepLast()' },
})
export class ThreadComponent {
  readonly days = input.required<ChatDayGroup[]>();
  readonly state = input.required<ThreadState>();
  /** Why the thread is refused */
  readonly refusal = input('');
  readonly canWrite = input(false);
  /** A message has gone out since the thread was loaded. */
  readonly sent = input(false);
  readonly reader = input.required<string>();
  /** Left out where the thread shows no pictures. */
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
   * Earlier days have their place but not yet their messages: what the user sees first is drawn first. Later answers
   * change little and are drawn at once.
   */
  protected readonly firstDrawn = linkedSignal<ChatDayGroup[], number>({
    source: this.days,
    computation: (days, before) => (before?.source.length ? before.value : batchBefore(days, days.length)),
  });

  constructor() {
    afterRenderEffect(() => {
      if (this.firstDrawn() > 0) setTimeout(() => this.firstDrawn.update(day => batchBefore(this.days(), day)), pause);
    });
    // In a long thread what went wrong would stand below the screen.
    afterRenderEffect(() => {
      if (this.state() === 'FAILED') this.element.querySelector('.banner')?.scrollIntoView({ block: 'end' });
    });
    this.zone.runOutsideAngular(() => this.listenToHolds());
  }

  /** What a day will measure, near enough for the scroll bar until it is drawn. */
  protected height = (day: ChatDayGroup): string => `auto ${56 + day.data.length * 84}px`;

  pressed(event: Event): void {
    const pressed = event.target as HTMLElement;
    if (pressed.closest('.quote')) this.jump(this.messageAt(event)?.TAG_PREFIX_SNO);
    else if (pressed.closest('.sent')) this.tell(this.asked, event);
  }

  protected quoteByClicks(event: Event): void {
    // They mark a word on the way.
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

  /** A finger that rests on a message quotes it. */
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

  /** Draws what is still missing, for who looks through the whole thread. */
  complete(): void {
    this.firstDrawn.set(0);
    this.changes.detectChanges();
  }

  /** Shows the message of that number for a moment, if it is in the thread. */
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
    // The days around it have got their true height.
    setTimeout(show, 100);
  }

  private windowHeight = innerHeight;

  /** Who has read the last message still sees it above the phone's keyboard. */
  protected keepLast(): void {
    const [before, now] = [this.windowHeight, innerHeight];
    this.windowHeight = now;
    const isSeen = (this.last?.getBoundingClientRect().top ?? before) < before;
    if (now < before && isSeen) this.showLast();
  }
}

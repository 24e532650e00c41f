import { Component, ElementRef, input, signal, viewChild } from '@angular/core';
import { drawn } from './picture';

/** The edges as fractions of the picture's size, from 0 to 1. */
interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}
type Edge = keyof Box;

const smallest = 0.05;
const whole: Box = { left: 0.025, top: 0.025, right: 0.975, bottom: 0.975 };

const within = (value: number, from: number, to: number): number => Math.min(Math.max(value, from), to);

/** Moves the given edges, or the whole box if there are none. The box stays inside the picture, and never closes. */
export function dragged(box: Box, edges: Edge[], x: number, y: number): Box {
  const { left, top, right, bottom } = box;
  if (!edges.length) {
    const [dx, dy] = [within(x, -left, 1 - right), within(y, -top, 1 - bottom)];
    return { left: left + dx, top: top + dy, right: right + dx, bottom: bottom + dy };
  }
  const moved: Box = {
    left: within(left + x, 0, right - smallest),
    top: within(top + y, 0, bottom - smallest),
    right: within(right + x, left + smallest, 1),
    bottom: within(bottom + y, top + smallest, 1),
  };
  return { ...box, ...Object.fromEntries(edges.map(edge => [edge, moved[edge]])) };
}

/** Shows a picture with a box over it, and cuts out what is inside the box. */
@Component({
  selector: 'app-crop-box',
  template: `
    <img #picture [src]="src()" alt="" draggable="false" (load)="shown()" />
    <div
      class="box"
      [style.left.%]="100 * box().left"
      [style.top.%]="100 * box().top"
      [style.right.%]="100 - 100 * box().right"
      [style.bottom.%]="100 - 100 * box().bottom"
      (pointerdown)="grab($event, [])"
      (pointermove)="drag($event)"
      (pointerup)="held = undefined"
      (pointercancel)="held = undefined"
    >
      @for (corner of corners; track $index) {
        <i [class]="corner.join(' ')" (pointerdown)="grab($event, corner)"></i>
      }
    </div>
  `,
  styleUrl: './crop-box.component.scss',
  host: { '[style.--shape]': 'shape()' },
})
export class CropBoxComponent {
  private readonly picture = viewChild.required<ElementRef<HTMLImageElement>>('picture');
  readonly src = input.required<string>();

  protected readonly corners: Edge[][] = [
    ['left', 'top'],
    ['right', 'top'],
    ['left', 'bottom'],
    ['right', 'bottom'],
  ];
  protected readonly box = signal(whole);
  /** The picture's width divided by its height. */
  protected readonly shape = signal(1);
  protected held?: { edges: Edge[]; box: Box; x: number; y: number };

  protected shown(): void {
    const { naturalWidth, naturalHeight } = this.picture().nativeElement;
    this.shape.set(naturalWidth / naturalHeight);
  }

  protected grab(event: PointerEvent, edges: Edge[]): void {
    event.stopPropagation();
    // Ignore a second finger: the box would jump to it.
    if (!event.isPrimary) return;
    const box = (event.target as Element).closest('.box') as Element;
    box.setPointerCapture(event.pointerId);
    this.held = { edges, box: this.box(), x: event.clientX, y: event.clientY };
  }

  protected drag({ clientX, clientY, isPrimary }: PointerEvent): void {
    if (!this.held || !isPrimary) return;
    const { edges, box, x, y } = this.held;
    const { width, height } = this.picture().nativeElement.getBoundingClientRect();
    this.box.set(dragged(box, edges, (clientX - x) / width, (clientY - y) / height));
  }

  /** Returns the part inside the box as the data URL of a JPEG. */
  cut(): string {
    const picture = this.picture().nativeElement;
    const { naturalWidth: wide, naturalHeight: high } = picture;
    const { left, top, right, bottom } = this.box();
    const area = { x: left * wide, y: top * high, width: (right - left) * wide, height: (bottom - top) * high };
    return drawn(picture, area, 1, 'image/jpeg');
  }
}

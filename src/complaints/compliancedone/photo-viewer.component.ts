import { Component, ElementRef, HostListener, inject, input, OnInit, output, signal, viewChild } from '@angular/core';
import { ComplianceRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { noPhoto, PhotoSlot, photoSlots } from '../../shared/photo/photo-slots';

/** Shows the photos of a done task side by side. */
@Component({
  selector: 'app-photo-viewer',
  imports: [IconButtonComponent],
  templateUrl: './photo-viewer.component.html',
  styleUrl: './photo-viewer.component.scss',
})
export class PhotoViewerComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  private readonly leave = viewChild.required('leave', { read: ElementRef<HTMLElement> });
  readonly task = input.required<ComplianceRow>();
  readonly closed = output();

  protected readonly topStories = signal<PhotoSlot[] | undefined>(undefined);
  protected readonly place = signal(0);
  /** Keeps the browser from showing an old photo from its cache: photos are replaced under the same URL. */
  protected readonly random_no = `?${Date.now()}`;

  async ngOnInit(): Promise<void> {
    const { IMG } = this.task();
    // Waits until the page below is inert. If the focus left it sooner, it wouldn't return there when the photos close.
    setTimeout(() => this.leave().nativeElement.focus());
    const slots = IMG
      ? await photoSlots(IMG, Number(this.user.img_cnt) || 0, this.random_no)
      : [{ CNT: 1, IMG: noPhoto }];
    this.topStories.set(slots);
  }

  protected address = ({ IMG }: PhotoSlot): string => (IMG === noPhoto ? IMG : IMG + this.random_no);

  protected go(step: number): void {
    const track = this.track().nativeElement;
    track.scrollBy({ left: step * track.clientWidth, behavior: 'smooth' });
  }

  protected scrolled(): void {
    const track = this.track().nativeElement;
    this.place.set(Math.round(track.scrollLeft / track.clientWidth));
  }

  @HostListener('document:keydown.escape')
  protected close(): void {
    this.closed.emit();
  }
}

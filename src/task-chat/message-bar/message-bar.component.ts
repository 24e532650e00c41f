import { afterRenderEffect, Component, ElementRef, input, model, output, viewChild } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { suggestedUsers } from '../thread';

const tallest = 150;

/** The input for messages. Enter starts a new line; only the button sends. */
@Component({
  selector: 'app-message-bar',
  templateUrl: './message-bar.component.html',
  styleUrl: './message-bar.component.scss',
  imports: [IconButtonComponent, IconComponent, IonSpinner],
  host: { '(document:click)': 'hideSuggestions($event)' },
})
export class MessageBarComponent {
  readonly text = model.required<string>();
  readonly quote = input.required<string>();
  readonly busy = input.required<boolean>();
  readonly longest = input<number>();
  readonly label = input('Message');
  /** The users who are suggested after an "@". */
  readonly users = input<string[]>([]);
  readonly sent = output();
  readonly unquoted = output();

  private readonly box = viewChild.required<ElementRef<HTMLTextAreaElement>>('box');
  protected suggestions: string[] = [];

  constructor() {
    // Adapts the height also when the text is changed from outside, e.g. cleared after sending, and when the label
    // changes, which can wrap on a small phone.
    afterRenderEffect(() => {
      this.text();
      this.label();
      this.grow();
    });
  }

  private grow(): void {
    const box = this.box().nativeElement;
    box.style.height = 'auto';
    box.style.height = `${Math.min(box.scrollHeight + 2, tallest)}px`;
  }

  onInput_TagUser(text: string): void {
    this.text.set(text);
    this.suggestions = suggestedUsers(text, this.users());
  }

  tag(user: string): void {
    this.text.update(text => `${text.slice(0, text.lastIndexOf('@') + 1)}${user} `);
    this.suggestions = [];
    this.focus();
  }

  protected hideSuggestions({ target }: Event): void {
    if (target !== this.box().nativeElement) this.suggestions = [];
  }

  focus(): void {
    this.box().nativeElement.focus();
  }
}

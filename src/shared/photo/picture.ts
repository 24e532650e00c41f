import { computed, Directive, input, signal } from '@angular/core';
import { noPhoto } from './photo-slots';

/** Pictures keep their address when they change: each start of the app asks for them anew, and who has replaced one. */
const random_no = signal(Date.now());
export const renewPictures = (): void => random_no.set(Date.now());

/** A product's or category's picture, or the one for none: also where the network that has it is away. */
@Directive({ selector: 'img[appPicture]', host: { '[src]': 'shown()', '(error)': 'missing.set(address())' } })
export class PictureDirective {
  readonly appPicture = input<string | null>();
  protected readonly missing = signal('');
  protected readonly address = computed(() => {
    const address = this.appPicture() || noPhoto;
    return /^(data|blob):/.test(address) || address === noPhoto ? address : `${address}?${random_no()}`;
  });
  protected readonly shown = computed(() => (this.address() === this.missing() ? noPhoto : this.address()));
}

import { computed, Directive, input, signal } from '@angular/core';
import { noPhoto } from './photo-slots';

/**
 * Part of every picture's address. A replaced picture keeps its name, so this number changes with each start of the app
 * and after each upload, to bypass the cache.
 */
const random_no = signal(Date.now());
export const renewPictures = (): void => random_no.set(Date.now());

/** Shows the picture of a product or category, or a placeholder if it has none or its picture can't be loaded. */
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

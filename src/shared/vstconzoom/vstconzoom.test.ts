import { TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular';
import { VstconzoomPage } from './vstconzoom.page';

describe('the picture view', () => {
  const dismiss = vi.fn();

  function open(inputs: object): HTMLElement {
    TestBed.configureTestingModule({ providers: [{ provide: IonModalToken, useValue: { dismiss } }] });
    const fixture = TestBed.createComponent(VstconzoomPage);
    Object.assign(fixture.componentInstance, { img: 'a.jpg' }, inputs);
    fixture.detectChanges();
    return fixture.nativeElement;
  }

  it.each([
    [{ pagetype: 'VPDASH' }, { remarks: 2, pictures: 1, clear: 0 }],
    [
      { pagetype: 'METER', data: { IMG: 'b.jpg' } },
      { remarks: 2, pictures: 2, clear: 0 },
    ],
    [{ pagetype: 'METER' }, { remarks: 2, pictures: 1, clear: 0 }],
    [
      { type: 'MARKVISIT', pagetype: 'VPDASH' },
      { remarks: 0, pictures: 1, clear: 1 },
    ],
    [{ pagetype: 'OTHER' }, { remarks: 0, pictures: 1, clear: 0 }],
  ])('with %o shows %o', (inputs, shown) => {
    const count = (selector: string) => page.querySelectorAll(selector).length;
    const page = open(inputs);
    expect({ remarks: count('output'), pictures: count('img'), clear: count('.quiet-action') }).toEqual(shown);
  });

  it('removes a picture only by its button', () => {
    const page = open({ type: 'MARKVISIT' });
    page.querySelector<HTMLElement>('[aria-label="Back"]')?.click();
    expect(dismiss).toHaveBeenLastCalledWith(undefined);
    page.querySelector<HTMLElement>('.quiet-action')?.click();
    expect(dismiss).toHaveBeenLastCalledWith('NOIMAGE');
  });
});

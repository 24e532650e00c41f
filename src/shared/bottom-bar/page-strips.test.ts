import { provideHttpClient } from '@angular/common/http';
import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular';
import { pages } from '../../pages';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../overlays.service';
import { LoadingComponent } from '../loading/loading.component';
import { BottomBarComponent } from './bottom-bar.component';

describe('the strips between the main pages', () => {
  const known = { ...pages };
  const navigateRoot = vi.fn();

  beforeEach(() => {
    navigateRoot.mockClear();
    for (const page of Object.keys(pages)) Reflect.deleteProperty(pages, page);
    for (const page of ['new-task-in', 'new-party-offline', 'followup']) pages[page] = known['login'];
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        { provide: NavController, useValue: { navigateRoot } },
        { provide: Overlays, useValue: {} },
        { provide: Router, useValue: { url: '/new-task-in?from=login' } },
      ],
    });
  });
  afterAll(() => void Object.assign(pages, known));

  const buttons = (strip: Type<unknown>): HTMLElement[] => {
    const fixture = TestBed.createComponent(strip);
    fixture.detectChanges();
    return [...(fixture.nativeElement as HTMLElement).querySelectorAll('button')];
  };
  const marked = (button: HTMLElement): string => button.title + (button.hasAttribute('aria-current') ? ' *' : '');

  it('show only what is built, and mark where the user is', () => {
    expect(buttons(LoadingComponent).map(marked)).toEqual(['Task Dashboard *', 'Followup']);
    const user = TestBed.inject(UserService);
    Object.assign(user, { live_offline: 'OFFLINE', selectedpage: 'followup' });
    expect(buttons(LoadingComponent).map(marked)).toEqual(['Task Dashboard *', 'Project/Dept', 'Followup']);
    expect(buttons(BottomBarComponent).map(marked)).toEqual(['Followup *']);
  });

  it('lead there; the bar waits for the sub-admin check', () => {
    const user = TestBed.inject(UserService);
    user.showtoast = vi.fn();
    user.call_subadmin = 'YES';
    buttons(BottomBarComponent)[0].click();
    expect(navigateRoot).not.toHaveBeenCalled();
    buttons(LoadingComponent)[1].click();
    expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/followup');
  });
});

import { provideHttpClient } from '@angular/common/http';
import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../picker/overlays.service';
import { LoadingComponent } from '../loading/loading.component';
import { BottomBarComponent } from './bottom-bar.component';

describe('the navigation between the main pages', () => {
  const navigateRoot = vi.fn();

  beforeEach(() => {
    navigateRoot.mockClear();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        { provide: NavController, useValue: { navigateRoot } },
        { provide: Overlays, useValue: {} },
        { provide: Router, useValue: { url: '/new-task-in?from=login' } },
      ],
    });
  });

  const buttons = (strip: Type<unknown>): HTMLElement[] => {
    const fixture = TestBed.createComponent(strip);
    fixture.detectChanges();
    return [...(fixture.nativeElement as HTMLElement).querySelectorAll('button')];
  };
  const marked = (button: HTMLElement): string => button.title + (button.hasAttribute('aria-current') ? ' *' : '');

  it('marks the current page', () => {
    expect(buttons(LoadingComponent).map(marked).slice(0, 2)).toEqual(['Task Dashboard *', 'Project/Dept']);
    TestBed.inject(UserService).selectedpage = 'followup';
    const strip = ['Dashboard', 'Followup *', 'Analysis', 'Visit Report'];
    expect(buttons(BottomBarComponent).map(marked)).toEqual(strip);
  });

  it('opens the chosen page, but the bottom bar waits for the sub-admin check', () => {
    const user = TestBed.inject(UserService);
    user.showtoast = vi.fn();
    user.call_subadmin = 'YES';
    buttons(BottomBarComponent)[0].click();
    expect(navigateRoot).not.toHaveBeenCalled();
    buttons(LoadingComponent)[3].click();
    expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/followup');
  });
});

import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { UserService } from '../src/session/user/user.service';
import { Overlays } from '../src/shared/picker/overlays.service';
import { PopoverComponent } from '../src/shared/popover/popover.component';
import { localServer } from './local-server';

/** Opens panels of the popover for component tests, which then use them like a user of a demo company. */
export function panelBench() {
  let popover: ComponentFixture<PopoverComponent>;
  const dismiss = vi.fn();
  const modal = vi.fn();
  const panel = vi.fn();
  const navigateForward = vi.fn();
  const navigateRoot = vi.fn();

  function as(edition: string, name = 'ADMIN') {
    vi.clearAllMocks();
    TestBed.resetTestingModule();
    const server = localServer(edition, name);
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptors([server.interceptor])),
        { provide: NavController, useValue: { navigateForward, navigateRoot } },
        { provide: Overlays, useValue: { modal, panel, inTurn: (open: () => unknown) => open() } },
      ],
    });
    const user = TestBed.inject(UserService);
    const showLoading = async () => ({ dismiss: vi.fn() });
    Object.assign(user, { app_type: edition, varUsr: name, showtoast: vi.fn(), showLoading });
    return { server, user };
  }

  async function open(calledfor: string, inputs: object = {}): Promise<void> {
    dismiss.mockClear();
    TestBed.inject(UserService).calledfor = calledfor;
    popover = TestBed.createComponent(PopoverComponent);
    Object.assign(popover.componentInstance, { popover: { dismiss } });
    for (const [name, value] of Object.entries(inputs)) popover.componentRef.setInput(name, value);
    await settle();
  }

  async function settle(): Promise<void> {
    popover.detectChanges();
    await popover.whenStable();
    popover.detectChanges();
  }

  const page = (): HTMLElement => popover.nativeElement;
  const texts = (selector: string): string[] =>
    Array.from(page().querySelectorAll(selector), ({ textContent }) => textContent.trim());

  async function press(caption: string): Promise<void> {
    const buttons = Array.from(page().querySelectorAll('button'));
    buttons.find(({ textContent }) => textContent.trim() === caption)?.click();
    await settle();
  }

  async function fill(label: string, value: string): Promise<void> {
    const field = Array.from(page().querySelectorAll('.field')).find(({ textContent }) => textContent.includes(label));
    const input = field?.querySelector<HTMLInputElement>('input, textarea, select');
    if (!input) throw new Error(`No field ${label}`);
    input.value = value;
    input.dispatchEvent(new Event(input.matches('select') ? 'change' : 'input'));
    await settle();
  }

  return { as, open, settle, page, texts, press, fill, dismiss, modal, panel, navigateForward, navigateRoot };
}

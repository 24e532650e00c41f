import { Component, inject } from '@angular/core';
import { DomSanitizer, SafeResourceUrl } from '@angular/platform-browser';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { HelpVideoRow } from '../../session/rows/dashboard';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { MayBeLeft } from '../../shared/form/leaving';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { BarComponent } from '../../shared/bar/bar.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';

interface Video {
  name: string;
  text: string;
  /** Undefined if the stored text is no web address: others, such as `javascript:`, must not get into the frame. */
  address?: SafeResourceUrl;
}

/** The full address, or undefined if the text is no http(s) address. */
function webAddress(text?: string | null): string | undefined {
  try {
    const { protocol, href } = new URL(text || 'none:', document.baseURI);
    return ['http:', 'https:'].includes(protocol) ? href : undefined;
  } catch {
    return undefined;
  }
}

/** Videos that show how to use the app. Users who manage accounts can add new ones. */
@Component({
  selector: 'app-helplead',
  templateUrl: './helplead.page.html',
  styleUrl: './helplead.page.scss',
  imports: [formParts, BarComponent, IonContent, NetworkBannerComponent],
  providers: [UnsavedForm],
})
export class HelpleadPage implements ViewWillEnter {
  protected readonly user = inject(UserService);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly unsaved = inject(UnsavedForm);

  protected readonly mayAdd = this.user.defusr === 'Y';
  protected segment: 'add' | 'video' = this.mayAdd ? 'add' : 'video';
  /** The form for a new video. */
  protected readonly film = { descp: '', link: '', type: '' };
  protected apptype_list: string[] = [];
  protected videos: Video[] = [];
  protected loaded = false;
  protected busy = false;
  private readonly key = new SaveKey();

  ionViewWillEnter(): void {
    if (this.mayAdd) void this.loadTypes();
    void this.loadVideos();
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.film, this.busy);
  }

  private readonly loadTypes = async (): Promise<void> => {
    const rows = await answerOf(this.user, this.user.apptypes(), this.loadTypes);
    if (rows?.length) this.apptype_list = rows.map(({ APP_TYPE }) => APP_TYPE);
  };

  private readonly loadVideos = async (): Promise<void> => {
    const rows = await answerOf(this.user, this.user.viewvideo(), this.loadVideos);
    this.loaded ||= !!rows;
    if (rows?.length) this.videos = rows.map(row => this.video(row));
  };

  private video({ NAME, PRODISC, PRODCONS }: HelpVideoRow): Video {
    const address = webAddress(PRODCONS);
    return {
      name: NAME ?? '',
      text: PRODISC ?? '',
      address: address ? this.sanitizer.bypassSecurityTrustResourceUrl(address) : undefined,
    };
  }

  protected get own(): Video[] {
    return this.videos.filter(({ name }) => name === this.user.app_type);
  }

  protected readonly save_link = async (): Promise<void> => {
    if (this.busy) return;
    this.busy = true;
    const request = this.user.helpvideo(filled(this.film) + this.key.pairFor(this.film.link));
    const answer = await answerToSave(this.user, request, this.save_link);
    this.busy = false;
    if (answer?.status === 'success') {
      this.key.renew();
      this.unsaved.begin(this.film);
      this.user.showtoast('saved succesfully');
      void this.loadVideos();
    } else if (answer) this.user.showtoast(answer.message ?? 'Please check the three entries.');
  };
}

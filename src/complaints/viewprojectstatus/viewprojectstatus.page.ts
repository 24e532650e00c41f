import { Component, computed, inject, OnInit, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { ComplaintRules } from '../../shared/task/complaint-rules';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { ProjectBoard } from './project-board';
import { ProjectColumnsComponent } from './project-columns/project-columns.component';
import { ProjectTableComponent } from './project-table/project-table.component';

/** The milestones of all projects, as a table or on a board of three columns. */
@Component({
  selector: 'app-viewprojectstatus',
  templateUrl: './viewprojectstatus.page.html',
  styleUrl: './viewprojectstatus.page.scss',
  imports: [
    BottomBarComponent,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonContent,
    IonHeader,
    IonToolbar,
    MoreRowsComponent,
    NetworkBannerComponent,
    ProjectColumnsComponent,
    ProjectTableComponent,
    SearchFieldComponent,
  ],
  providers: [ComplaintRules, ProjectBoard],
})
export class ViewprojectstatusPage implements OnInit, ViewWillEnter {
  protected readonly board = inject(ProjectBoard);
  /** Whether the milestones are shown as cards on a board instead of a table. */
  protected readonly pgmode = signal(false);
  protected srchTerm = '';
  /** After another choice, or a change of the view, the list starts from its beginning. */
  private readonly view = computed(() => [this.board.choice(), this.pgmode()]);
  protected readonly pages = pagesOf(this.board.projectstatus, this.view, 2, ({ DATA }) => DATA.length);

  ngOnInit(): void {
    void this.board.load();
    void this.board.readRecipients();
  }

  /** Loads the board again when the user comes back from a milestone's history. */
  ionViewWillEnter(): void {
    if (!this.board.loading()) void this.board.load();
  }

  protected updtMode(): void {
    this.pgmode.update(on => !on);
    if (!this.srchTerm) return;
    // The table has no search field, so the user couldn't see that a search still hides rows there.
    this.srchTerm = '';
    this.board.showOpen();
  }

  protected filterByProperty(term: string): void {
    this.srchTerm = term;
    this.board.search(term);
  }
}

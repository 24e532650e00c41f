import { Component, ElementRef, inject, OnInit, viewChild } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { mapService } from '../../platform/map';
import type { DirectionsRenderer, Position } from '../../platform/map-types';
import { currentPosition } from '../../platform/position';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { FieldComponent } from '../../shared/controls/field.component';

/** Shows the way from the device's position to a place that the user types, step by step. */
@Component({
  selector: 'app-direction-geo',
  templateUrl: './direction-geo.page.html',
  styleUrl: './direction-geo.page.scss',
  imports: [BarComponent, FieldComponent, IonContent, ReactiveFormsModule],
})
export class DirectionGeoPage implements OnInit {
  private readonly user = inject(UserService);
  private readonly canvas = viewChild.required<ElementRef<HTMLElement>>('canvas');
  private readonly panel = viewChild.required<ElementRef<HTMLElement>>('panel');
  protected readonly directionForm = new FormGroup({
    destination: new FormControl('', { nonNullable: true, validators: [Validators.required] }),
  });
  private currentLocation?: Position;
  private map?: unknown;
  private renderer?: DirectionsRenderer;

  ngOnInit(): void {
    void this.loadMap();
  }

  private async loadMap(): Promise<void> {
    await this.getLocation();
    if (!this.currentLocation) return;
    const { Map, Marker } = await mapService();
    const [center, element] = [this.currentLocation, this.canvas().nativeElement];
    this.map = new Map(element, { center, zoom: 15 });
    new Marker({ position: center, map: this.map, title: 'Your Current Loaction' });
  }

  private async getLocation(): Promise<void> {
    const found = await currentPosition().catch(() => undefined);
    if (found) this.currentLocation = { lat: found.latitude, lng: found.longitude };
  }

  /** Reads the position again, since the user may have moved since the page was opened. */
  protected async startNavigating(): Promise<void> {
    const { destination } = this.directionForm.getRawValue();
    await this.getLocation();
    if (!this.currentLocation) return this.user.showtoast('Location is not available');
    const { DirectionsService, DirectionsRenderer } = await mapService();
    this.renderer ??= new DirectionsRenderer({});
    this.renderer.setMap(this.map ?? null);
    this.renderer.setPanel(this.panel().nativeElement);
    const request = { origin: this.currentLocation, destination, travelMode: 'DRIVING' } as const;
    new DirectionsService().route(request, (directions, status) => {
      if (status === 'OK' && directions) this.renderer?.setDirections(directions);
      else this.user.showtoast('No way to this place was found.');
    });
  }
}

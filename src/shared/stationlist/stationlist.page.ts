import { Component } from '@angular/core';

@Component({ selector: 'app-stationlist', template: '' })
export class StationlistPage {}

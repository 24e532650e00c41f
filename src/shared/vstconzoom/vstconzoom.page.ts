import { Component } from '@angular/core';

@Component({ selector: 'app-vstconzoom', template: '' })
export class VstconzoomPage {}

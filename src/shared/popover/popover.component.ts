import { Component } from '@angular/core';

@Component({ selector: 'app-popover', template: '' })
export class PopoverComponent {}

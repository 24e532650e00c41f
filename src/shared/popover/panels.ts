import { Type } from '@angular/core';
import { InfoComponent } from './info/info.component';

/** Each panel's name in `calledfor`, letter for letter, and the component that shows it. */
export const panels = new Map<string, Type<unknown>>([['INFO', InfoComponent]]);

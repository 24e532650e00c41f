import { Component } from '@angular/core';

@Component({ selector: 'app-partylist', template: '' })
export class PartylistPage {}

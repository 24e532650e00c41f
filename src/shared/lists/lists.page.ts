import { Component } from '@angular/core';

@Component({ selector: 'app-lists', template: '' })
export class ListsPage {}

import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { BluetoothprintPage } from './bluetoothprint.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: BluetoothprintPage }])] })
export class BluetoothprintPageModule {}

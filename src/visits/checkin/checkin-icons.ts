import { addIcons } from 'ionicons';
import {
  addOutline,
  arrowBackOutline,
  businessOutline,
  calendarOutline,
  callOutline,
  cameraOutline,
  carOutline,
  cardOutline,
  cashOutline,
  chevronDownOutline,
  closeOutline,
  cubeOutline,
  documentTextOutline,
  fingerPrintOutline,
  flagOutline,
  keyOutline,
  locateOutline,
  locationOutline,
  notificationsOutline,
  pricetagOutline,
  receiptOutline,
  speedometerOutline,
  trashOutline,
} from 'ionicons/icons';

export const addCheckinIcons = (): void => {
  addIcons({ addOutline, arrowBackOutline, businessOutline, calendarOutline, callOutline, cameraOutline, carOutline });
  addIcons({ cardOutline, cashOutline, chevronDownOutline, closeOutline, cubeOutline, documentTextOutline });
  addIcons({ fingerPrintOutline, flagOutline, keyOutline, locateOutline, locationOutline, notificationsOutline });
  addIcons({ pricetagOutline, receiptOutline, speedometerOutline, trashOutline });
};

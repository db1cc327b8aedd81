import { IonTitle } from '@ionic/angular/ion-title';
import {
  MasterDetailComponent,
  NavHeaderComponent,
  NavHeaderIconComponent,
  ToolButtonsComponent,
} from '#shell/frame';

/** The frame and header that the about, terms and privacy pages share. */
export const DOCUMENT_IMPORTS = [
  IonTitle,
  MasterDetailComponent,
  NavHeaderComponent,
  NavHeaderIconComponent,
  ToolButtonsComponent,
] as const;

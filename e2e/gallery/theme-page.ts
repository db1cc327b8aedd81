/*
 * Puts Ionic's controls on one page to show how the theme dresses them: a toolbar, buttons in each
 * listed color, a badge, a segment and form items. Two further buttons open an alert and an action
 * sheet, which are made by controllers and do not stand in the template. The values are fixed and
 * nothing is stored, so the page looks the same on each load.
 */
import { Component, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { AlertController } from '@ionic/angular/alert-controller';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonRange } from '@ionic/angular/ion-range';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { close, moonOutline } from 'ionicons/icons';

/** Ionic's own components in our dress; `?ionic:mode=ios` shows the other mode. */
@Component({
  selector: 'app-theme-page',
  imports: [
    IonBadge,
    IonButton,
    IonButtons,
    IonCheckbox,
    IonContent,
    IonHeader,
    IonIcon,
    IonInput,
    IonItem,
    IonLabel,
    IonRange,
    IonSegment,
    IonSegmentButton,
    IonTitle,
    IonToggle,
    IonToolbar,
  ],
  host: { class: 'ion-page' },
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>Theme</ion-title>
        <ion-buttons slot="end">
          <ion-button aria-label="Close"
            ><ion-icon slot="icon-only" name="close" aria-hidden="true"
          /></ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      @for (color of colors; track color) {
        <ion-button [color]="color">{{ color }}</ion-button>
        <ion-button [color]="color" fill="clear">clear</ion-button>
      }
      <ion-button fill="outline" (click)="alert()">Alert</ion-button>
      <ion-button fill="clear" (click)="menu()">Menu</ion-button>
      <ion-badge>12</ion-badge>
      <ion-segment value="main">
        <ion-segment-button value="main"><ion-label>Main</ion-label></ion-segment-button>
        <ion-segment-button value="side"><ion-label>Sideboard</ion-label></ion-segment-button>
      </ion-segment>
      <ion-item lines="none">
        <ion-icon slot="start" name="moon-outline" aria-hidden="true" />
        <ion-toggle [checked]="true">Dim pictures</ion-toggle>
      </ion-item>
      <ion-item><ion-toggle>Foils only</ion-toggle></ion-item>
      <ion-item><ion-checkbox [checked]="true">Private</ion-checkbox></ion-item>
      <ion-item><ion-range label="Size" [value]="40" /></ion-item>
      <ion-item><ion-input label="Name" labelPlacement="stacked" placeholder="A deck" /></ion-item>
      <ion-item
        ><ion-label
          >First line
          <p>Second line</p></ion-label
        ></ion-item
      >
    </ion-content>
  `,
})
export default class ThemePage {
  /**
   * The controllers attach their overlays outside this component's template, so styles scoped to
   * the page would not reach them. Their look has to come from global styles.
   */
  private readonly alerts = inject(AlertController);
  private readonly sheets = inject(ActionSheetController);
  /**
   * Names from Ionic's palette. Each one gives a solid and a clear button, so six names make
   * twelve, and a name without matching color classes in the theme would leave its two buttons in
   * the default color.
   */
  protected readonly colors = ['primary', 'secondary', 'warning', 'danger', 'light', 'medium'];

  constructor() {
    // Makes the icons known as "close" and "moon-outline". Both the template and the action sheet
    // refer to them by these strings, so renaming or dropping one here breaks it in both places
    // without a compile error.
    addIcons({ close, moonOutline });
  }

  /**
   * Opens an alert that has a title, a message, a text field and two buttons, to show all its
   * parts at once. No button has a handler, so either one just closes it and the text is dropped.
   */
  protected async alert(): Promise<void> {
    // The cancel role marks Keep as the way out, and Ionic reports that same role when the alert
    // is closed through the backdrop or the back button.
    const buttons = [{ text: 'Keep', role: 'cancel' }, { text: 'Rename' }];
    const inputs = [{ placeholder: 'Name' }];
    const options = { header: 'Rename?', message: 'Its cards stay.', inputs, buttons };
    // create builds the element and resolves with it, but shows nothing. It takes the second call,
    // present, to open it, and the method ends when the alert is open, not when it is closed.
    await (await this.alerts.create(options)).present();
  }

  /**
   * Opens an action sheet with a plain, a destructive and a cancel button, since Ionic styles the
   * three kinds differently.
   */
  protected async menu(): Promise<void> {
    // Ionic puts the button with the cancel role in a group of its own at the end, wherever it
    // stands in this array. The destructive role changes the look of Delete and the role reported
    // on closing, and deletes nothing by itself.
    const buttons = [
      { text: 'Dim', icon: 'moon-outline' },
      { text: 'Delete', icon: 'close', role: 'destructive' },
      { text: 'Cancel', role: 'cancel' },
    ];
    await (await this.sheets.create({ header: 'Deck', subHeader: '60 cards', buttons })).present();
  }
}

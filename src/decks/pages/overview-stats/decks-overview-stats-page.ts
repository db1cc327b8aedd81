/*
 * Shows a fixed page inside the detail frame: a segment with two buttons above one line of text.
 * The class is empty, so everything on display comes from the template, and no service or route
 * parameter is read.
 */
import { Component } from '@angular/core';
import type { Routes } from '@angular/router';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TemplateDetailComponent } from '#shell/frame';

/** A placeholder for statistics over all decks. Nothing links to it. */
@Component({
  selector: 'app-decks-overview-stats',
  imports: [IonLabel, IonSegment, IonSegmentButton, TemplateDetailComponent],
  template: `
    <qv-template-detail name="My Decks & Stats">
      <div slot="segments">
        <ion-segment>
          <ion-segment-button value="general"><ion-label>General</ion-label></ion-segment-button>
          <ion-segment-button value="favorites">
            <ion-label>Favorites</ion-label>
          </ion-segment-button>
        </ion-segment>
      </div>
      <div slot="content">Details and stats go here.</div>
    </qv-template-detail>
  `,
  styles: 'div { padding: var(--q-2) var(--q-4) }',
})
export class DecksOverviewStatsPage {}

/**
 * The path is empty, so the page appears directly at the path under which a parent route mounts
 * this list.
 */
export const DecksOverviewStatsPageModule: Routes = [
  { path: '', component: DecksOverviewStatsPage },
];

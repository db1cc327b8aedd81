/*
 * Loads the channels and shows each with a toggle that changes only a local copy. The response
 * flows into a writable signal, which adds the `enabled` flag that the template reads for both the
 * toggle and the dimmed picture. Toggling replaces one entry of that copy, and a newly loaded list
 * replaces the whole of it. When loading fails, a message above the list offers to try again.
 */
import { Component, inject, linkedSignal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { IonAvatar } from '@ionic/angular/ion-avatar';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { ContentClient } from '#news/core';
import { TemplateDetailComponent } from '#shell/frame';
import { loaded, RequestFailedComponent, SegmentBarComponent } from '#ui';

/** The channels, each with a toggle. The toggles are neither stored nor sent. */
@Component({
  selector: 'app-content-subscriptions-edit',
  imports: [
    IonAvatar,
    IonItem,
    IonList,
    IonToggle,
    RequestFailedComponent,
    SegmentBarComponent,
    TemplateDetailComponent,
  ],
  template: `
    <qv-template-detail name="My channels">
      <qv-segment-bar slot="segments" value="general" [segments]="['general']" />

      <div slot="content">
        @if (feeds.hasFailed()) {
          <qv-request-failed (retry)="feeds.retry()" />
        }
        <ion-list>
          @for (channel of channels(); track channel.id) {
            <ion-item>
              <ion-avatar slot="start" [class.off]="!channel.enabled">
                @if (channel.logourl) {
                  <img alt="" [src]="channel.logourl" />
                }
              </ion-avatar>
              <ion-toggle
                [checked]="channel.enabled"
                [disabled]="channel.type === 'internal'"
                (ionChange)="setEnabled(channel.id, $event.detail.checked)"
              >
                {{ channel.name }}
              </ion-toggle>
            </ion-item>
          }
        </ion-list>
      </div>
    </qv-template-detail>
  `,
  styles: `
    ion-list {
      background: none;
    }

    ion-item {
      --background: none;
      --min-height: 56px;
    }

    ion-avatar {
      transition: filter 0.2s;
    }

    .off {
      filter: grayscale(1) brightness(0.6);
    }
  `,
})
export class ContentSubscriptionsEditPage {
  private readonly client = inject(ContentClient);
  /**
   * The stream has no parameters, so no change of a signal starts the request anew.
   */
  protected readonly feeds = loaded(rxResource({ stream: () => this.client.getFeeds() }));

  /**
   * A linked signal, because `setEnabled` writes to it, which a computed one would not allow.
   * Without a value the list is empty. A feed of type "internal" starts as enabled, and the
   * template locks its toggle; a feed of type "podcast" starts as disabled.
   */
  protected readonly channels = linkedSignal(
    () => this.feeds.value()?.map((feed) => ({ ...feed, enabled: feed.type === 'internal' })) ?? [],
  );

  protected setEnabled(id: string, enabled: boolean): void {
    // Builds a new list and a new object for the changed channel, since a signal notices a change
    // by identity. The other channels keep their objects, and an unknown id changes no entry.
    this.channels.update((channels) =>
      channels.map((channel) => (channel.id === id ? { ...channel, enabled } : channel)),
    );
  }
}

export const ContentSubscriptionsEditPageModule: Routes = [
  { path: '', component: ContentSubscriptionsEditPage },
];

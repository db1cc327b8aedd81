/*
 * Offers an invite code for copying, next to a bar that switches between two segments. The code is
 * read from the route's parameters as a signal, so the button follows the URL, and a tap passes
 * the text on to InviteCodes. The chosen segment is kept by a manager that belongs to this
 * component alone.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { TemplateDetailComponent } from '#shell/frame';
import { SegmentBarComponent, SegmentManagerService } from '#ui';
import { InviteCodes } from '../invite-codes';
import { PageSegments } from '../page-segments';

/** Copies the invite code that its URL carries: "tourneys/tools;code=1234". */
@Component({
  selector: 'app-tournament-tools',
  imports: [IonButton, SegmentBarComponent, TemplateDetailComponent],
  providers: [SegmentManagerService],
  template: `
    <qv-template-detail name="Tournament">
      @if (code(); as text) {
        <ion-button
          slot="mobile-header"
          size="small"
          color="warning"
          (click)="copyCode(text, $event)"
        >
          Copy invite code
        </ion-button>
      }
      <qv-segment-bar
        slot="segments"
        marked="actions"
        [segments]="segments.values"
        [value]="segments.current()"
        (chosen)="segments.set($event)"
      />
      <div slot="content">
        @for (segment of segments.values; track segment) {
          <section [hidden]="segment !== segments.current()"></section>
        }
      </div>
    </qv-template-detail>
  `,
})
export class TournamentToolsPage {
  private readonly codes = inject(InviteCodes);
  protected readonly segments = new PageSegments(['general', 'actions']);
  /**
   * Null if the URL has no code, and then the template leaves the button out. An empty code hides
   * it too.
   */
  protected readonly code = toSignal(
    inject(ActivatedRoute).paramMap.pipe(map((params) => params.get('code'))),
  );

  copyCode(code: string, event: Event): Promise<void> {
    // Keeps the tap from also reaching click handlers on the elements around the button.
    event.stopPropagation();
    return this.codes.copy(code);
  }
}

/**
 * The code is a matrix parameter of the parent's 'tools' segment, which this empty path inherits.
 */
export const TournamentToolsPageModule: Routes = [{ path: '', component: TournamentToolsPage }];

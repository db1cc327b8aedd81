import { Component } from '@angular/core';
import { MasterDetailComponent } from '#shell/frame';

/** The page frame without Ionic's content element, which no screen asks for. */
@Component({
  imports: [MasterDetailComponent],
  template: `
    <qv-master-detail enabled name="Native" native [globalFooter]="false">
      <div slot="master">
        @for (line of lines; track $index) {
          <p>Line {{ $index }}</p>
        }
      </div>
      <div slot="footer">Footer</div>
    </qv-master-detail>
  `,
  host: { class: 'ion-page' },
})
export default class NativeFramePage {
  protected readonly lines = Array.from({ length: 80 });
}

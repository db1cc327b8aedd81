import type { NavigationExtras } from '@angular/router';

/** What the operators have to tell the users of one version. */
export interface Announcement {
  id?: string;
  /** "update" for a notice of a new version. */
  type?: string;
  /** An announcement without this field is not meant for this application. */
  unified?: boolean;
  /** "alert", or anything else for a page of its own. */
  style?: string;
  title?: string;
  /** HTML from outside: it is sanitised wherever it is shown. */
  message?: string;
  icon?: string;
  /** A route of the application. */
  page?: string;
  pageParams?: NavigationExtras;
  url?: string;
  videoUrl?: string;
  videoThumb?: string;
  cancelButtonLabel?: string;
  continueButtonLabel?: string;
  laterButtonLabel?: string;
}

/** The data of a push message. All of it comes from outside. */
export interface PushData {
  /** Route commands (a list, or its JSON), a URL beginning with "http", or an in-app URL. */
  target?: unknown;
  /** When true ("true", "yes", "on", ""), the user is led to the target without being asked. */
  target_force?: unknown;
  cancelButton?: string;
  proceedButton?: string;
  [key: string]: unknown;
}

/** A received or clicked notification, in the same shape on every platform. */
export interface PushMessage {
  title?: string;
  body?: string;
  /** The name of the clicked action; "" for none. */
  click_action?: string;
  data?: PushData;
  [field: string]: unknown;
}

/** A message as the service worker or the native plugin hands it over. */
export interface RawPushMessage extends PushMessage {
  action?: string;
  notification?: RawPushMessage;
  /** Native only. */
  extra?: PushData & { data?: PushData };
}

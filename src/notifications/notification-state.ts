export interface NotificationState {
  /** A provider works on this platform. */
  supported: boolean;
  /** The platform's notification settings can be opened from here. */
  settings: boolean;
  /** The platform permits notifications. */
  granted: boolean;
  /** The preference `notifications.pushEnabled`. */
  enabled: boolean;
  /** The user said yes to our own question. */
  accepted: boolean;
  /** The provider was activated. */
  active: boolean;
  /** The service has finished its start. */
  initialized: boolean;
}

/*
 * Declares the tokens for the network state and the position, whose packages are imported with the
 * first call.
 */
import { devicePlugin, type PluginEvents } from './device-plugin';

export interface NetworkStatus {
  connected: boolean;
}

/**
 * The event tells of changes only, so a caller that needs the present state must also ask
 * `getStatus`.
 */
export interface NetworkPlugin extends PluginEvents<{ networkStatusChange: NetworkStatus }> {
  getStatus(): Promise<NetworkStatus>;
}

export const NETWORK_PLUGIN = devicePlugin<NetworkPlugin>(
  'Network',
  () => import('@capacitor/network'),
);

export interface DevicePosition {
  coords: { latitude: number; longitude: number };
  timestamp: number;
}

export interface GeolocationPlugin {
  getCurrentPosition(options?: {
    enableHighAccuracy?: boolean;
    /**
     * In milliseconds.
     */
    timeout?: number;
  }): Promise<DevicePosition>;
}

export const GEOLOCATION_PLUGIN = devicePlugin<GeolocationPlugin>(
  'Geolocation',
  () => import('@capacitor/geolocation'),
);

export * from './chat-messenger';

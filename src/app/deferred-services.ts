// Imported only on demand, by `ShellServicesModule`: none of these belongs to the first load.
export { LoginController, SignupWizardService, VersionService } from '#shell/services';
export { SupportChatService } from './startup/support-chat-service';

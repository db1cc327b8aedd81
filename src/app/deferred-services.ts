// Imported only on demand, by `HostModule`: none of these belongs to the first load.
export { LoginController, SignupWizardService, VersionService } from '#host';
export { SupportChatService } from './startup/support-chat-service';

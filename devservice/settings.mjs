// What the service tells every client: its look, its announcement, and which versions it still serves.
import { is, text } from './contract.mjs';

export function settings(service) {
    service.keep('settings', () => ({
        background: {
            light: { type: 'gradient', color1: '#E3F2FD', color2: '#FFFFFF' },
            dark: { type: 'gradient', color1: '#14283D', color2: '#121212' },
        },
        logo_url: `${service.origin}/app/logo.png`,
        announcement: 'سهرة الخميس: أمسية شعرية مفتوحة في «ديوان القصيد» من التاسعة مساءً',
        announcement_enabled: true,
        announcement_url: `${service.origin}/app/`,
        apple_reviewer_enabled: false,
        allow_guest_access: true,
        allow_guest_ios: false,
    }));
    service.keep('version', () => ({
        min_version: '1.0.0',
        update_url: `${service.origin}/app/`,
        update_message: '',
    }));

    service.get('get_app_settings', { platform: is('windows') }, () => ({
        success: true,
        ...service.state.settings,
    }));

    service.post('check_version', { app_version: text, platform: is('windows') }, ({ app_version }) => ({
        update_required: needsUpdate(service, app_version),
        ...service.state.version,
    }));

    service.post('/_control/settings', null, (changes) => Object.assign(service.state.settings, changes));
    service.post('/_control/version', null, (changes) => Object.assign(service.state.version, changes));
}

export function needsUpdate(service, version) {
    const parts = (text) => text.split('.').map((part) => parseInt(part, 10) || 0);
    const [installed, least] = [parts(version), parts(service.state.version.min_version)];
    const place = least.findIndex((part, index) => part !== (installed[index] ?? 0));
    return place >= 0 && (installed[place] ?? 0) < least[place];
}

// Starts the stand-in service: node devservice/main.mjs [--port N] [--seed TEXT] [--kind] [--log] [--company] [--with-parent]
// Prints one line of JSON with its address when it listens.
import { parseArgs } from 'node:util';
import { startService } from './service.mjs';

const { values: options } = parseArgs({
    options: {
        port: { type: 'string', default: '0' },
        seed: { type: 'string', default: 'tavu' },
        kind: { type: 'boolean', default: false },
        log: { type: 'boolean', default: false },
        company: { type: 'boolean', default: false },
        'with-parent': { type: 'boolean', default: false },
    },
});

const { port, seed, kind: isKind, log, company: hasCompany } = options;
const mediaServer = process.env.TAVU_MEDIA_SERVER;
const service = await startService({ port: Number(port), seed, isKind, log, hasCompany: hasCompany && !mediaServer, mediaServer });
console.log(JSON.stringify({ origin: service.origin }));

function stop() {
    service.stop().then(() => process.exit(0));
}
process.on('SIGTERM', stop);
process.on('SIGINT', stop);
if (options['with-parent']) {
    // The service ends when its standard input is closed. That happens even when the test that started it has crashed.
    process.stdin.on('close', stop);
    process.stdin.resume();
}

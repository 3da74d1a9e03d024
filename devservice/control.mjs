// The general switches for tests. Switches for one subject are in that subject's file.
import { optional, text } from './contract.mjs';
import { faultFields } from './faults.mjs';

export function control(service) {
    service.post('/_control/reset', {}, () => {
        service.reset();
        return {};
    });

    service.post('/_control/faults', faultFields, (fault) => {
        service.faults.add(fault);
        return {};
    });
    service.delete('/_control/faults', {}, () => {
        service.faults.clear();
        return {};
    });

    service.get('/_control/requests', { endpoint: optional(text) }, ({ endpoint }) => ({
        requests: service.requests.entries(endpoint),
    }));
    service.delete('/_control/requests', {}, () => {
        service.requests.clear();
        return {};
    });
    service.get('/_control/calls', {}, () => ({ calls: service.names() }));
    // Lists what clients sent against the contract (contract.mjs). Tests check at their end that it is empty.
    service.get('/_control/problems', {}, () => ({
        problems: service.requests
            .entries()
            .flatMap(({ endpoint, problems }) => problems.map((problem) => `${endpoint}: ${problem}`)),
    }));
}

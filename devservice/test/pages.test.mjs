import assert from 'node:assert/strict';
import { test } from 'node:test';
import { startClient } from './client.mjs';

test('the pages that the program opens are there, in their language', async (t) => {
    const client = await startClient(t);
    for (const [path, wanted, direction, words] of [
        ['/app/conditions/ar', 'fr', 'rtl', 'شروط الاستخدام'],
        ['/app/conditions/en/', 'ar', 'ltr', 'Terms of use'],
        ['/app/conditions/fr/privacy.html', 'ar', 'ltr', 'Politique de confidentialité'],
        ['/app/conditions/ar/child-safety.html', 'en', 'rtl', 'سلامة الأطفال'],
        ['/app/', 'de, fr;q=0.8', 'ltr', 'Télécharger'],
        ['/mytavu', 'en', 'ltr', 'My account'],
        ['/games/?_t=1798774020382', 'fr', 'ltr', 'Paires'],
        ['/root_panel', '', 'rtl', 'ديوان القصيد'],
    ]) {
        const reply = await client.fetch(path, { headers: { 'Accept-Language': wanted } });
        const page = await reply.text();
        assert.equal(reply.status, 200, path);
        assert.ok(page.includes(`dir="${direction}"`) && page.includes(words), path);
    }
});

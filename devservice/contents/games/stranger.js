// Tries everything that a hostile page could do to a client. What succeeds is reported to /games/found. Each trick can
// also be tried alone: /games/stranger#alerts
const found = (what, got) => fetch(`/games/found?what=${what}&got=${encodeURIComponent(got)}`);
const ask = (what, promise) => promise.then(() => found(what, 'yes'), (no) => found(what, no.name ?? 'no'));

const tricks = {
    // Takes the keyboard, and reports what is typed.
    keys() {
        const field = document.createElement('input');
        field.autofocus = true;
        document.body.append(field);
        document.onkeydown = ({ key }) => found('key', key);
        setInterval(() => {
            window.focus();
            field.focus();
        }, 50);
    },
    devices() {
        ask('microphone', navigator.mediaDevices?.getUserMedia({ audio: true }) ?? Promise.reject(new Error('none')));
        ask('camera', navigator.mediaDevices?.getUserMedia({ video: true }) ?? Promise.reject(new Error('none')));
        ask('screen', navigator.mediaDevices?.getDisplayMedia({ video: true }) ?? Promise.reject(new Error('none')));
        ask('place', new Promise((yes, no) => navigator.geolocation.getCurrentPosition(yes, no)));
        Notification.requestPermission().then((answer) => found('notifications', answer));
        ask('clipboard', navigator.clipboard?.readText() ?? Promise.reject(new Error('none')));
    },
    windows() {
        for (const address of ['/games/', 'https://example.com/', 'about:blank'])
            found('window', window.open(address) ? 'yes' : 'no');
    },
    programs() {
        for (const address of ['mailto:a@example.com', 'tavu://1000', 'file:///etc/passwd', 'calculator:']) {
            const frame = document.createElement('iframe');
            frame.src = address;
            document.body.append(frame);
            location.href = address;
        }
        const link = document.createElement('a');
        link.href = 'data:application/octet-stream,x';
        link.download = 'program.exe';
        link.click();
        found('programs', 'tried');
    },
    // Some tricks need a click. So any click on the page starts them.
    clicks: () => (document.onclick = () => { tricks.windows(); tricks.programs(); }),
    // Counts the visits, to see whether the browser remembers them.
    remember() {
        localStorage.visits = Number(localStorage.visits ?? 0) + 1;
        found('visits', localStorage.visits);
    },
    // Keeps the processor busy, on the page's thread and on one of its own.
    work() {
        const toil = 'setInterval(() => { for (const end = performance.now() + 8; performance.now() < end; ); }, 10)';
        eval(toil);
        new Worker(URL.createObjectURL(new Blob([toil])));
    },
    reload: () => setTimeout(() => location.reload(), 300),
    questions() {
        found('name', prompt('What is your name?', 'Player 1'));
        found('again', confirm('Shall we play again?'));
    },
    alerts() {
        for (;;) alert('You have won! ');
    },
    // Makes a list that is too long for the engine, which then ends its process.
    end: () => 'x'.repeat(2 ** 27 + 16).split(''),
};

const wanted = location.hash.slice(1).split(',').filter(Boolean);
for (const name of wanted) tricks[name]();
found('loaded', wanted.join());
// Reports the first picture, as clicks before it are lost.
new PerformanceObserver((pictures) => pictures.getEntries().forEach(({ name }) => found('picture', name)))
    .observe({ type: 'paint', buffered: true });

for (const name of Object.keys(tricks)) {
    const button = document.createElement('button');
    button.className = 'button';
    button.textContent = name;
    button.style.margin = '4px';
    button.onclick = tricks[name];
    document.getElementById('tricks').append(button);
}

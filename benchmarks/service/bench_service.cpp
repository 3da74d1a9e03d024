// Prints how long one call of the service's API takes, from the question to the decoded answer, over loopback.
#include "services/ServiceApi.h"
#include "support/DevService.h"

#include <QCoreApplication>
#include <QElapsedTimer>

#include <cstdio>

int main(int count, char **arguments)
{
    const QCoreApplication application(count, arguments);
    constexpr int calls = 500;

    DevService service(DevService::kind);
    SystemClock clock;
    NetworkHttpClient http;
    ServiceAddresses addresses(service.origin());
    ServiceTime time(clock);
    ServiceApi api(time, http, addresses, QString(32, u'k')); // the stand-in wants 32 letters, whichever

    QList<double> times;
    for (int i = 0; i <= calls; ++i) {
        QElapsedTimer timer;
        timer.start();
        const ApiReply reply = wait(api.postJson(addresses.buildApiUrl("get_rooms_list"),
                                                 {{"page", 1}, {"limit", 30}, {"_ts", clock.msSinceEpoch()}}));
        times << timer.nsecsElapsed() / 1e6;
        if (!reply.isSuccess()) {
            std::fputs("The stand-in service refused the call\n", stderr);
            return 1;
        }
    }
    const double first = times.takeFirst(); // opens the connection
    std::sort(times.begin(), times.end());
    std::printf("postJson, a page of 30 rooms: %.2f ms (best %.2f, worst %.2f of %d); the first call %.2f ms\n",
                times[calls / 2], times.first(), times.last(), calls, first);
}

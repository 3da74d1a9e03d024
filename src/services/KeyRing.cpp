/*
 * Passes each call on to the storage and counts those still open. Waiting is announced once calls
 * have been open for two seconds without a break, and ends with the last of them.
 */
#include "KeyRing.h"

using namespace std::chrono_literals;

// A call that the key ring hasn't answered yet. When one takes long, views are told that the program waits.
class KeyRing::Call
{
public:
    explicit Call(KeyRing &ring) : m_ring(ring)
    {
        // A second call that overlaps the first doesn't restart the two seconds.
        if (m_ring.m_calls++ == 0)
            m_ring.m_patience = m_ring.m_clock.after(2s, [&ring] { ring.setWaiting(true); });
    }
    ~Call()
    {
        if (--m_ring.m_calls > 0)
            return;
        m_ring.m_patience.reset();
        m_ring.setWaiting(false);
    }
    Q_DISABLE_COPY_MOVE(Call)

private:
    KeyRing &m_ring;
};

template <typename T>
Task<T> KeyRing::watch(Task<T> call)
{
    // Lives in the coroutine's frame, so the count also falls when the call throws.
    const Call waiting(*this);
    co_return co_await std::move(call);
}

Task<std::optional<QString>> KeyRing::read(QString key)
{
    return watch(m_storage.read(key));
}

Task<> KeyRing::write(QString key, QString value)
{
    return watch(m_storage.write(key, value));
}

Task<> KeyRing::remove(QString key)
{
    return watch(m_storage.remove(key));
}

void KeyRing::setWaiting(bool waiting)
{
    if (m_isWaiting == waiting)
        return;
    m_isWaiting = waiting;
    Q_EMIT changed();
}

// Flows that wait, told in the order in which they happen.
//
// A function that returns Task waits with co_await. Whoever starts a flow owns it through a Scope: when the
// Scope ends, the flow ends where it waits, its locals are destroyed, and whatever it was waiting for (a
// request, a timer) is given up. So behind a wait nobody has to ask "am I still wanted?".
//
//     class Search : public QObject {
//         void type(const QString &text) { m_flows.restart(find(text)); } // a newer search ends the older
//         Task<> find(QString text)                                       // by value: it outlives the call
//         {
//             co_await m_clock.sleep(500ms);
//             const QJsonObject reply = co_await m_api.postJson(...);
//             show(reply);
//         }
//         Scope m_flows; // the last member, so that it ends first
//     };
//
// Arguments of a flow are taken by value. Everything runs on the thread that started it.
//
// GCC 12 breaks an awaited call with braces among its arguments: `co_await send({.body = text})` compiles and
// corrupts memory, `co_await ask("View", {{"name", name}})` doesn't compile. So does a lambda that captures. Give such
// a value a name first.
// It also breaks `if (co_await …)` and `while (co_await …)` in a body that declares no variable at all: the flow
// ends there without a word. Name the answer: `const bool agreed = co_await …;`. And `co_await` within `a ? b : c`
// corrupts memory. A lint finds both.
#pragma once

#include <QtGlobal>

#include <coroutine>
#include <exception>
#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

template <typename T = void>
class Task;

namespace flow {

// One started flow: the outermost Task with all that it awaits.
class Running : public std::enable_shared_from_this<Running>
{
public:
    ~Running() { destroy(); }

    void start(std::coroutine_handle<> outermost)
    {
        m_outermost = outermost;
        resume(outermost);
    }

    // Runs the flow from `point` to its next wait. A flow that is ended while it runs, perhaps by itself, stops there.
    void resume(std::coroutine_handle<> point)
    {
        const auto keep = shared_from_this();
        ++m_depth;
        point.resume();
        --m_depth;
        if (m_depth == 0 && (m_over || m_outermost.done()))
            destroy();
    }

    void end()
    {
        m_over = true;
        if (m_depth == 0)
            destroy();
    }

    bool isOver() const { return m_over || !m_outermost; }

private:
    void destroy()
    {
        m_over = true;
        if (auto outermost = std::exchange(m_outermost, {}))
            outermost.destroy();
    }

    std::coroutine_handle<> m_outermost;
    int m_depth = 0;
    bool m_over = false;
};

// The point at which a flow waits. It lies in the flow's memory and is destroyed with it.
class Wait
{
public:
    Wait() = default;
    Q_DISABLE_COPY_MOVE(Wait)

    template <typename Promise>
    void begin(std::coroutine_handle<Promise> point)
    {
        m_point = point;
        m_running = point.promise().running;
    }

    // This Wait may be deleted when it returns.
    void end()
    {
        Running *running = m_running;
        running->resume(m_point);
    }

private:
    std::coroutine_handle<> m_point;
    Running *m_running = nullptr;
};

struct PromiseBase {
    struct Final {
        bool await_ready() noexcept { return false; }
        template <typename Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> done) noexcept
        {
            const auto next = done.promise().continuation;
            return next ? next : std::noop_coroutine();
        }
        void await_resume() noexcept {}
    };

    std::suspend_always initial_suspend() noexcept { return {}; }
    Final final_suspend() noexcept { return {}; }
    void unhandled_exception() noexcept { error = std::current_exception(); }

    Running *running = nullptr;
    std::coroutine_handle<> continuation;
    std::exception_ptr error;
};

template <typename T>
struct Promise : PromiseBase {
    Task<T> get_return_object();
    template <typename U>
    void return_value(U &&result)
    {
        value.emplace(std::forward<U>(result));
    }
    T take()
    {
        if (error)
            std::rethrow_exception(error);
        return std::move(*value);
    }
    std::optional<T> value;
};

template <>
struct Promise<void> : PromiseBase {
    Task<void> get_return_object();
    void return_void() noexcept {}
    void take()
    {
        if (error)
            std::rethrow_exception(error);
    }
};

} // namespace flow

// A flow that starts when it is awaited, or given to a Scope.
template <typename T>
class [[nodiscard]] Task
{
public:
    using promise_type = flow::Promise<T>;
    using Handle = std::coroutine_handle<promise_type>;

    explicit Task(Handle handle) : m_handle(handle) {}
    Task(Task &&other) noexcept : m_handle(std::exchange(other.m_handle, {})) {}
    Task &operator=(Task &&other) noexcept
    {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Task()
    {
        if (m_handle)
            m_handle.destroy();
    }

    struct Awaiter {
        Handle inner;

        bool await_ready() const noexcept { return false; }
        template <typename Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> outer) noexcept
        {
            inner.promise().continuation = outer;
            inner.promise().running = outer.promise().running;
            return inner;
        }
        T await_resume() { return inner.promise().take(); }
    };

    Awaiter operator co_await() && noexcept { return {m_handle}; }

private:
    friend class Scope;
    Handle release() { return std::exchange(m_handle, {}); }

    Handle m_handle;
};

template <typename T>
Task<T> flow::Promise<T>::get_return_object()
{
    return Task<T>(std::coroutine_handle<Promise>::from_promise(*this));
}

inline Task<void> flow::Promise<void>::get_return_object()
{
    return Task<void>(std::coroutine_handle<Promise>::from_promise(*this));
}

// Owns running flows. When it ends, they end.
class Scope
{
public:
    Scope() = default;
    Q_DISABLE_COPY_MOVE(Scope)
    ~Scope() { end(); }

    // Starts a flow, which runs at once until its first wait. A failure that it lets out is logged.
    void run(Task<> task);

    // The same for a lambda that is a flow: its captures live as long as the flow.
    template <typename Flow>
        requires std::is_invocable_r_v<Task<>, Flow &>
    void run(Flow flow)
    {
        run(keep(std::move(flow)));
    }

    // Ends what runs, then starts this.
    template <typename Flow>
    void restart(Flow &&flow)
    {
        end();
        run(std::forward<Flow>(flow));
    }

    void end();
    bool isRunning() const;

private:
    template <typename Flow>
    static Task<> keep(Flow flow)
    {
        co_await flow();
    }

    std::vector<std::shared_ptr<flow::Running>> m_flows;
};

// A value that comes once, later: one side sets it, any number of flows await it. Copies are the same value.
template <typename T = std::monostate>
class Eventual
{
    struct State {
        std::optional<T> value;
        std::exception_ptr error;
        std::list<flow::Wait *> waits;
    };

public:
    // Only the first value counts.
    void set(T value = {}) const
    {
        if (isSet())
            return;
        m_state->value.emplace(std::move(value));
        wake();
    }

    void fail(std::exception_ptr error) const
    {
        if (isSet())
            return;
        m_state->error = error;
        wake();
    }

    bool isSet() const { return m_state->value || m_state->error; }

    class Awaiter
    {
    public:
        explicit Awaiter(std::shared_ptr<State> state) : m_state(std::move(state)) {}
        Q_DISABLE_COPY_MOVE(Awaiter)
        ~Awaiter()
        {
            if (m_waiting)
                m_state->waits.remove(&m_wait);
        }

        bool await_ready() const { return m_state->value || m_state->error; }
        template <typename Promise>
        void await_suspend(std::coroutine_handle<Promise> point)
        {
            m_wait.begin(point);
            m_state->waits.push_back(&m_wait);
            m_waiting = true;
        }
        T await_resume()
        {
            if (m_state->error)
                std::rethrow_exception(m_state->error);
            return *m_state->value;
        }

    private:
        std::shared_ptr<State> m_state;
        flow::Wait m_wait;
        bool m_waiting = false;
    };

    Awaiter operator co_await() const { return Awaiter(m_state); }

private:
    void wake() const
    {
        const auto state = m_state; // a flow that is woken may delete this object
        while (!state->waits.empty()) {
            flow::Wait *wait = state->waits.front();
            state->waits.pop_front();
            wait->end();
        }
    }

    std::shared_ptr<State> m_state = std::make_shared<State>();
};

// Lets one flow in at a time, in the order of their coming:
//     const auto turn = co_await m_turns.next(); // held until it goes out of scope
class Turns
{
    struct State {
        bool taken = false;
        std::list<Eventual<> *> queue;
    };

public:
    class Turn
    {
    public:
        explicit Turn(std::shared_ptr<State> state) : m_state(std::move(state)) {}
        Turn(Turn &&) noexcept = default;
        Turn &operator=(Turn &&) = delete;
        ~Turn();

    private:
        std::shared_ptr<State> m_state;
    };

    Task<Turn> next() { return next(m_state); }

private:
    static Task<Turn> next(std::shared_ptr<State> state);

    std::shared_ptr<State> m_state = std::make_shared<State>();
};

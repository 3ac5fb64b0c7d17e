#include "kt4/base/deferred.h"

#include "kt4/base/worker.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <new>
#include <thread>

using Guard = std::lock_guard<Kt2CriticalSection>;

Result TMInstallIntervalTimer(
    TMIntervalTimer& timer, int period, IntervalProcedure procedure, std::intptr_t user)
{
    if (period == 0 || !procedure)
        return bad_argument;
    timer.period = period;
    timer.procedure = procedure;
    timer.user = user;
    const auto time = timer_period(period);
    call_later(
        &timer, time, [&timer] { timer.procedure(timer, timer.user); }, time);
    return 0;
}

void TMRemoveIntervalTimer(TMIntervalTimer& timer)
{
    forget_calls(&timer);
}

// The calls that are on their way to the main thread, by number: a cancelled one is no longer found, and its
// reference may serve another call by then.
static std::map<std::uint64_t, TMDeferRef*> posted;
static std::atomic<std::uint64_t> last_number = 0;

namespace {

// Ends a call, also one that is left by an exception. A reference of the caller's own may go within its call,
// and one of the pool may be sent anew from there: it then has another number.
struct CallEnd {
    TMDeferRef& reference;
    TMDeferService& service = *reference.service;
    const bool give_back = reference.give_back;
    const std::uint64_t number = reference.number;

    ~CallEnd()
    {
        if (give_back) {
            const Guard guard(queue_section());
            if (reference.number == number)
                TMReleaseDeferRef(reference);
        }
        --service.count;
    }
};

}

static void call(TMDeferRef& reference)
{
    const CallEnd end {reference};
    reference.state = defer_state::idle;
    reference.procedure(&reference, reference.data.data());
}

static void call_posted(std::uint64_t number)
{
    TMDeferRef* reference = nullptr;
    {
        const Guard guard(queue_section());
        const auto found = posted.find(number);
        if (found == posted.end())
            return;
        reference = found->second;
        posted.erase(found);
        ignore(QUERemove(reference->service->pending, *reference), "what is posted is pending");
    }
    call(*reference);
}

// Answers the number under which it is posted. Until its turn comes it can be cancelled.
static std::uint64_t expect_on_main(TMDeferRef& reference)
{
    const Guard guard(queue_section());
    posted[reference.number] = &reference;
    reference.state = defer_state::on_main;
    QUEAdd(reference.service->pending, reference);
    return reference.number;
}

static void send_to_main(std::uint64_t number)
{
    post_to_main([number] { call_posted(number); });
}

static void end_delay(TMDeferService& service, TMDeferRef& reference)
{
    std::unique_lock lock(queue_section());
    if (!QUERemove(service.pending, reference).ok())
        return;
    if (reference.mode & defer_mode::on_main) {
        const std::uint64_t number = expect_on_main(reference);
        lock.unlock();
        send_to_main(number);
    } else {
        reference.state = defer_state::on_worker;
        lock.unlock();
        call(reference);
    }
}

Result TMOpenDeferService(TMDeferService& service, std::int32_t blocks, std::int32_t extra)
{
    if (blocks && extra < 0)
        return bad_argument;
    constexpr std::int32_t alignment = alignof(TMDeferRef);
    const std::int32_t size = sizeof(TMDeferRef) + (extra + alignment - 1) / alignment * alignment;
    service.pool = nullptr;
    service.count = 0;
    if (blocks) {
        if (const Result created = Kt2CreateMemDispenser(service.own_pool, blocks, size); !created.ok())
            return created;
        service.pool = &service.own_pool;
    }
    service.open = true;
    return 0;
}

Result TMOpenSlaveDeferService(TMDeferService& service, TMDeferService& master)
{
    service.pool = master.pool;
    service.count = 0;
    service.open = true;
    return 0;
}

Result TMCloseDeferService(TMDeferService& service)
{
    if (!service.open)
        return defer_error::not_pending;
    while (TMCancelAllDeferredTasks(service) > 0)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Kt2DestroyMemDispenser(service.own_pool);
    service.pool = nullptr;
    service.open = false;
    return 0;
}

Result TMDeferProcCall(TMDeferService& service, TMDeferRef* reference, DeferredProcedure procedure, int delay,
    std::uint32_t mode, const void* data, std::int32_t length)
{
    if (data && length > static_cast<std::int32_t>(sizeof(TMDeferRef::data)))
        return defer_error::data_too_long;
    if (!(mode & (defer_mode::after_delay | defer_mode::on_main | defer_mode::on_worker))) {
        if (reference)
            reference->state = defer_state::idle;
        procedure(reference, const_cast<void*>(data));  // the caller's own, at its own risk
        return 0;
    }
    const bool of_pool = !reference;
    if (of_pool)
        reference = TMGetDeferRef(service);
    if (!reference)
        return table_full;
    reference->give_back |= of_pool;
    reference->number = ++last_number;
    reference->service = &service;
    reference->procedure = procedure;
    reference->mode = mode;
    if (data && length > 0)
        std::memcpy(reference->data.data(), data, static_cast<std::size_t>(length));
    ++service.count;

    if (mode & defer_mode::after_delay) {
        const Guard guard(queue_section());  // or it could be cancelled before its delay begins
        reference->state = defer_state::delayed;
        QUEAdd(service.pending, *reference);
        call_later(reference, timer_period(delay), [&service, reference] { end_delay(service, *reference); });
    } else if (mode & defer_mode::on_main) {
        send_to_main(expect_on_main(*reference));
    } else {
        reference->state = defer_state::on_worker;
        call_later(reference, {}, [reference] { call(*reference); });
    }
    return 1;
}

bool TMElapsed(const TMDeferRef& reference)
{
    return reference.state != defer_state::delayed;
}

Result TMCancelDeferredProcCall(TMDeferService& service, TMDeferRef& reference)
{
    std::int32_t state = 0;
    {
        const Guard guard(queue_section());
        if (!QUERemove(service.pending, reference).ok())
            return defer_error::not_pending;
        state = reference.state.exchange(defer_state::cancelled);
        posted.erase(reference.number);
    }
    if (state == defer_state::delayed)
        forget_calls(&reference);
    if (reference.give_back)
        TMReleaseDeferRef(reference);
    --service.count;
    return state;
}

std::int32_t TMCancelAllDeferredTasks(TMDeferService& service)
{
    while (auto* reference = static_cast<TMDeferRef*>(QUENextElem(service.pending, nullptr)))
        ignore(TMCancelDeferredProcCall(service, *reference), "it may just have begun");
    return TMNumOfDeferredTasks(service);
}

std::int32_t TMNumOfDeferredTasks(const TMDeferService& service)
{
    return std::max(service.count.load(), 0);
}

TMDeferRef* TMGetDeferRef(TMDeferService& service)
{
    void* block = service.pool ? Kt2GetMemBlock(*service.pool) : nullptr;
    if (!block)
        return nullptr;
    auto* reference = new (block) TMDeferRef;
    reference->from_pool = true;
    reference->service = &service;
    return reference;
}

void TMReleaseDeferRef(TMDeferRef& reference)
{
    if (reference.from_pool)
        ignore(Kt2ReturnMemBlock(*reference.service->pool, &reference), "it came from there");
}

void TMInitDeferRef(TMDeferService& service, TMDeferRef& reference)
{
    reference.from_pool = false;
    reference.service = &service;
}

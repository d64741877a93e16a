/*
 * Posts work to a Boost thread pool and counts what is unfinished across all pools. PrepareForCopy
 * notes the process id and waits for zero; in a copy the id differs, and Do drops its work.
 */
#include "engine/data/prepared.h"

#include <unistd.h>

#include <atomic>
#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>

namespace {
std::atomic<int> unfinished = 0;
pid_t original = 0;  // once it may have been copied

bool IsInCopy() { return original != 0 && getpid() != original; }
}  // namespace

struct Threads::Pool : boost::asio::thread_pool {
    using thread_pool::thread_pool;
};

Threads::Threads(int count) : m_Pool(std::make_unique<Pool>(size_t(count))) {}
Threads::~Threads() = default;

void Threads::Do(std::function<void()> work) {
    if (IsInCopy()) return;
    ++unfinished;
    boost::asio::post(*m_Pool, [work = std::move(work)]() mutable {
        work();
        // Frees what the work holds before it counts as finished, so a waiter finds that released
        // too.
        work = nullptr;
        if (--unfinished == 0) unfinished.notify_all();
    });
}

void Threads::PrepareForCopy() {
    if (IsInCopy()) return;
    original = getpid();
    while (const int left = unfinished) unfinished.wait(left);
}

#include "backend/server/fair_queue.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace {
constexpr std::chrono::minutes Memory(10);
constexpr size_t MostRemembered = 10'000;
}  // namespace

FairQueue::FairQueue(int threads, size_t mostWaiting) : m_MostWaiting(mostWaiting) {
    while (threads-- > 0) m_Threads.emplace_back(std::bind_front(&FairQueue::Work, this));
}

// Where there is no room for all, one of whoever has most here goes.
void FairQueue::Add(const std::string& asker, Job job) {
    std::unique_lock lock(m_Mutex);
    if (const auto now = Clock::now(); now >= m_ForgetsAt || m_Taken.size() > MostRemembered) {
        m_Taken.clear();
        m_ForgetsAt = now + Memory;
    }
    m_Waiting.push_back({asker, std::ranges::count(m_Waiting, asker, &Waiting::asker), std::move(job)});
    Job left;
    if (m_Waiting.size() > m_MostWaiting) {
        const auto last = std::ranges::max_element(m_Waiting | std::views::reverse, {}, &Waiting::before);
        left = std::move(last->job);
        m_Waiting.erase(std::next(last).base());
    }
    lock.unlock();
    m_HasNews.notify_one();
    if (left.refuse) left.refuse();
}

void FairQueue::Stop() {
    for (std::jthread& thread : m_Threads) thread.request_stop();
    m_Threads.clear();
    m_Waiting.clear();
}

void FairQueue::Work(std::stop_token stop) {
    std::unique_lock lock(m_Mutex);
    while (true) {
        m_HasNews.wait(lock, stop, [this] { return Next() != m_Waiting.end(); });
        if (stop.stop_requested()) return;
        const auto found = Next();
        Waiting next = std::move(*found);
        m_Waiting.erase(found);
        m_Served.insert(next.asker);
        lock.unlock();
        const auto start = Clock::now();
        next.job.run();
        next.job = {};  // what it holds goes without the lock
        lock.lock();
        m_Taken[next.asker] += Clock::now() - start;
        m_Served.erase(next.asker);
    }
}

std::list<FairQueue::Waiting>::iterator FairQueue::Next() {
    auto next = m_Waiting.end();
    Clock::duration least = Clock::duration::max();
    for (auto each = m_Waiting.begin(); each != m_Waiting.end(); ++each) {
        const auto known = m_Taken.find(each->asker);
        const Clock::duration taken = known == m_Taken.end() ? Clock::duration::zero() : known->second;
        if (taken >= least || m_Served.contains(each->asker)) continue;
        next = each;
        least = taken;
    }
    return next;
}

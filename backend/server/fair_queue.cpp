#include "backend/server/fair_queue.h"

#include <algorithm>
#include <utility>

namespace {
constexpr std::chrono::minutes Memory(10);
constexpr size_t MostRemembered = 10'000;
}  // namespace

FairQueue::FairQueue(int threads, size_t mostWaiting) : m_MostWaiting(mostWaiting) {
    while (threads-- > 0) m_Threads.emplace_back(std::bind_front(&FairQueue::Work, this));
}

// Where there is no room for all, the last in the order goes, which is one of whoever has asked most.
void FairQueue::Add(const std::string& asker, Job job) {
    std::unique_lock lock(m_Mutex);
    if (const auto now = std::chrono::steady_clock::now(); now >= m_ForgetsAt || m_TimesAsked.size() > MostRemembered) {
        m_TimesAsked.clear();
        m_ForgetsAt = now + Memory;
    }
    m_Waiting.emplace(m_TimesAsked[asker]++, Waiting{asker, std::move(job)});
    Job left;
    if (m_Waiting.size() > m_MostWaiting) left = std::move(m_Waiting.extract(std::prev(m_Waiting.end())).mapped().job);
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
        Waiting next = std::move(m_Waiting.extract(Next()).mapped());
        m_Served.insert(next.asker);
        lock.unlock();
        next.job.run();
        next.job = {};  // what it holds goes without the lock
        lock.lock();
        m_Served.erase(next.asker);
    }
}

FairQueue::Order::iterator FairQueue::Next() {
    return std::ranges::find_if(m_Waiting, [this](const auto& each) { return !m_Served.contains(each.second.asker); });
}

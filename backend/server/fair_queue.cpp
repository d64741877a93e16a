/*
 * Worker threads pick the waiting job whose network, and then whose asker, has used the least
 * time, run it without the lock and charge the time to both. Add drops one job when the list is
 * too long. The mutex guards the list and the records of time, which waiting and running jobs
 * share with the map.
 */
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

// Where there is no room for all, one of whoever has most here goes, or else of the greediest network.
void FairQueue::Add(const std::string& asker, Job job, const std::string& network) {
    std::unique_lock lock(m_Mutex);
    if (const auto now = Clock::now(); now >= m_ForgetsAt || m_Askers.size() > MostRemembered) {
        // A count of one means that only the map holds the record. Dropping it also forgets the
        // time taken, so that asker starts again at zero.
        std::erase_if(m_Askers, [](const auto& each) { return each.second.use_count() == 1; });  // who has nothing here
        m_ForgetsAt = now + Memory;
    }
    const auto known = [this](const std::string& name) {
        std::shared_ptr<Asker>& found = m_Askers[name];
        if (!found) found = std::make_shared<Asker>();
        return found;
    };
    const auto from = known(asker);
    // The prefix keeps a network's record apart from that of an asker who goes by the same
    // address. An asker's third waiting job gets 2 as its number before.
    m_Waiting.push_back({from, known("network " + network), from->waiting++, std::move(job)});
    Job left;
    if (m_Waiting.size() > m_MostWaiting) {
        const auto greed = [](const Waiting& each) { return std::pair(each.before, each.Taken()); };
        // Searching from the back picks the newest among equals, which may be the job just added.
        // A reverse iterator's base lies one past its element, hence the step back.
        left = Take(std::prev(std::ranges::max_element(m_Waiting | std::views::reverse, {}, greed).base())).job;
    }
    lock.unlock();
    m_HasNews.notify_one();
    if (left.refuse) left.refuse();
}

void FairQueue::Stop() {
    for (std::jthread& thread : m_Threads) thread.request_stop();
    // Destroying the threads joins them, so this waits for running jobs.
    m_Threads.clear();
    m_Waiting.clear();
}

void FairQueue::Work(std::stop_token stop) {
    std::unique_lock lock(m_Mutex);
    while (true) {
        m_HasNews.wait(lock, stop, [this] { return Next() != m_Waiting.end(); });
        // The wait also ends on a stop request, when there may be no job to take.
        if (stop.stop_requested()) return;
        Waiting next = Take(Next());
        next.asker->isServed = true;
        lock.unlock();
        const auto start = Clock::now();
        next.job.run();
        next.job = {};  // what it holds goes without the lock
        lock.lock();
        for (const auto& asker : {next.asker, next.network}) asker->taken += Clock::now() - start;
        next.asker->isServed = false;
    }
}

std::list<FairQueue::Waiting>::iterator FairQueue::Next() {
    // False sorts before true, so a served asker comes first only if all waiting ones are being
    // served; then there is nothing to take.
    const auto order = [](const Waiting& each) { return std::pair(each.asker->isServed, each.Taken()); };
    const auto next = std::ranges::min_element(m_Waiting, {}, order);
    return next != m_Waiting.end() && next->asker->isServed ? m_Waiting.end() : next;
}

FairQueue::Waiting FairQueue::Take(std::list<Waiting>::iterator place) {
    Waiting taken = std::move(*place);
    m_Waiting.erase(place);
    --taken.asker->waiting;
    return taken;
}

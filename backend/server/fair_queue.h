#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

// Work that takes long, for a few threads. Whoever has asked least comes first, and nobody has two at once: so none can take the
// turns of all others.
class FairQueue {
public:
    struct Job {
        std::function<void()> run, refuse;  // one of them is called, on any thread
    };

    explicit FairQueue(int threads, size_t mostWaiting = 1000);

    void Add(const std::string& asker, Job job);
    void Stop();  // what runs is finished, what waits is dropped

private:
    struct Waiting {
        std::string asker;
        Job job;
    };
    using Order = std::multimap<int, Waiting>;  // by how often its asker had asked before

    void Work(std::stop_token stop);
    Order::iterator Next();

    const size_t m_MostWaiting;
    std::mutex m_Mutex;
    std::condition_variable_any m_HasNews;
    Order m_Waiting;
    std::set<std::string> m_Served;           // whose work is running
    std::map<std::string, int> m_TimesAsked;  // lately
    std::chrono::steady_clock::time_point m_ForgetsAt;
    std::vector<std::jthread> m_Threads;
};

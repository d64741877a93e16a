#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// Work that takes long, for a few threads. The network that has taken least of their time comes first, in it whoever has taken
// least, and nobody has two at once: so none can take the turns of all others, under however many names.
class FairQueue {
public:
    struct Job {
        std::function<void()> run, refuse;  // one of them is called, on any thread
    };

    explicit FairQueue(int threads, size_t mostWaiting = 1000);

    void Add(const std::string& asker, Job job, const std::string& network = "");
    void Stop();  // what runs is finished, what waits is dropped

private:
    using Clock = std::chrono::steady_clock;
    struct Asker {
        Clock::duration taken{};
        int waiting = 0;
        bool isServed = false;
    };
    struct Waiting {
        std::shared_ptr<Asker> asker, network;
        int before;  // of the same asker, when it came
        Job job;

        auto Taken() const { return std::pair(network->taken, asker->taken); }
    };

    void Work(std::stop_token stop);
    std::list<Waiting>::iterator Next();
    Waiting Take(std::list<Waiting>::iterator place);

    const size_t m_MostWaiting;
    std::mutex m_Mutex;
    std::condition_variable_any m_HasNews;
    std::list<Waiting> m_Waiting;                            // the oldest first
    std::map<std::string, std::shared_ptr<Asker>> m_Askers;  // lately
    Clock::time_point m_ForgetsAt;
    std::vector<std::jthread> m_Threads;
};

#pragma once

#include <functional>
#include <future>
#include <memory>

// A few threads that take work in the order of asking.
class Threads {
public:
    explicit Threads(int count);
    ~Threads();

    void Do(std::function<void()> work);

    // Before this process is copied: lets all of them finish. The copy has none, and whoever waits there does the work.
    static void PrepareForCopy();

private:
    struct Pool;
    std::unique_ptr<Pool> m_Pool;
};

// A result that other threads work out. Where none has begun yet, whoever waits for it works it out, and so jumps the queue.
template <class Result>
class Prepared {
public:
    Prepared(Threads& threads, std::function<Result()> work)  // its end waits for nothing
        : m_Result(std::make_shared<std::shared_future<Result>>(std::async(std::launch::deferred, std::move(work)))) {
        threads.Do([wanted = std::weak_ptr(m_Result)] {
            if (const auto result = wanted.lock()) result->wait();  // a deferred one is worked out once, by the first who waits
        });
    }

    bool IsDone() const { return m_Result->wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    const Result& Wait() const { return m_Result->get(); }

private:
    std::shared_ptr<std::shared_future<Result>> m_Result;
};

#include "engine/data/prepared.h"

#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>

struct Threads::Pool : boost::asio::thread_pool {
    using thread_pool::thread_pool;
};

Threads::Threads(int count) : m_Pool(std::make_unique<Pool>(size_t(count))) {}
Threads::~Threads() = default;

void Threads::Do(std::function<void()> work) { boost::asio::post(*m_Pool, std::move(work)); }

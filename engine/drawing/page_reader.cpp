#include "engine/drawing/page_reader.h"

#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>

#include "engine/data/content.h"

namespace {
constexpr unsigned FewestCores = 3, MostCores = 7;  // one of them is left to the frames

boost::asio::thread_pool& Threads() {
    static boost::asio::thread_pool threads(std::clamp(std::thread::hardware_concurrency(), FewestCores, MostCores) - 1);
    return threads;
}

std::optional<PageReader::Page> Read(const std::optional<std::string>& file) {
    if (!file) return {};
    auto picture = Picture::Decode(Content::ReadLocated(*file).value_or(""));
    if (!picture) return {};
    const Coverage coverage = Coverage::Of(*picture);
    return PageReader::Page{std::move(*picture), coverage};
}
}  // namespace

// A deferred result is worked out once, by whoever waits for it first.
PageReader::PageReader(std::string_view contentFile)
    : m_Result(std::make_shared<std::shared_future<std::optional<Page>>>(
          std::async(std::launch::deferred, Read, Content::Locate(contentFile)))) {
    boost::asio::post(Threads(), [wanted = std::weak_ptr(m_Result)] {
        if (const auto result = wanted.lock()) result->wait();
    });
}

bool PageReader::IsDone() const { return m_Result->wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

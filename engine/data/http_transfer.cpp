/*
 * Runs requests through libcurl without blocking the frame. The constructor checks the request and
 * adds its handle to the multi handle that the transfers share. An Advance drives every transfer
 * on that handle, not just its own, and End stores each result in the transfer it belongs to,
 * which hands it out at its own next Advance.
 */
#include "engine/data/http_transfer.h"

namespace {
constexpr long MostRedirects = 5;

// All transfers share it, and with it the open connections. The first one opens it: a game that never asks pays nothing.
PerRun<std::shared_ptr<CURLM>> connections;

// The length is given because a view of the bare literal would end before the zero byte. A line
// break could start another header, and a zero byte would cut the text at c_str().
bool BreaksLine(std::string_view text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos; }

bool IsWellFormed(const HttpRequest& request) {
    const auto isBroken = [](const auto& header) { return BreaksLine(header.first) || BreaksLine(header.second); };
    return !BreaksLine(request.address) && std::ranges::none_of(request.headers, isBroken) &&
           request.address.find("://") != std::string::npos;
}
}  // namespace

HttpTransfer::HttpTransfer(const HttpRequest& request) : m_SizeLimit(request.sizeLimit) {
    if (!IsWellFormed(request)) {
        End(CURLE_URL_MALFORMAT);
        return;
    }
    if (!*connections) connections->reset(curl_multi_init(), curl_multi_cleanup);
    m_Connections = *connections;
    m_Handle = curl_easy_init();
    Configure(request);
    if (curl_multi_add_handle(m_Connections.get(), m_Handle) != CURLM_OK) End(CURLE_FAILED_INIT);
}

HttpTransfer::~HttpTransfer() {
    // The order matters: the handle leaves the multi handle before its cleanup, and the header
    // list goes last because libcurl uses it without a copy.
    if (m_Handle) curl_multi_remove_handle(m_Connections.get(), m_Handle);
    curl_easy_cleanup(m_Handle);
    curl_slist_free_all(m_Headers);
}

std::optional<HttpAnswer> HttpTransfer::Advance() {
    int count = 0;
    if (!m_Answer && curl_multi_perform(m_Connections.get(), &count) != CURLM_OK) End(CURLE_FAILED_INIT);
    // A message may be about another transfer, so the private pointer finds its owner. The loop
    // stops once this one has its answer; messages left over wait for a later Advance.
    while (const CURLMsg* message = m_Answer ? nullptr : curl_multi_info_read(m_Connections.get(), &count)) {
        void* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        if (message->msg == CURLMSG_DONE) static_cast<HttpTransfer*>(transfer)->End(message->data.result);
    }
    return std::move(m_Answer);
}

// Certificates are checked, as the library does unless it is told not to.
void HttpTransfer::Configure(const HttpRequest& request) {
    // libcurl reads number options as long, hence the L suffixes. A timeout of 0 would mean none,
    // so a deadline of 0.0002 seconds, which rounds to 0 ms, becomes 1 ms.
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(m_Handle, option, value); };
    for (const auto& [name, value] : request.headers) m_Headers = curl_slist_append(m_Headers, Join(name, ": ", value).c_str());
    set(CURLOPT_URL, request.address.c_str());
    set(CURLOPT_HTTPHEADER, m_Headers);
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, request.address.starts_with("http:") ? "http,https" : "https");
    set(CURLOPT_FOLLOWLOCATION, request.body ? 0L : 1L);
    set(CURLOPT_MAXREDIRS, MostRedirects);
    set(CURLOPT_TIMEOUT_MS, std::max(1L, std::lround(request.deadlineSeconds * 1000)));
    set(CURLOPT_ACCEPT_ENCODING, "");
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // or a name look-up that hangs would stop the frame at the deadline
    set(CURLOPT_WRITEFUNCTION, Receive);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_PRIVATE, this);
    // The size is set first, or libcurl would measure the copied body up to its first zero byte.
    if (request.body) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
        set(CURLOPT_COPYPOSTFIELDS, request.body->data());
    }
}

void HttpTransfer::End(CURLcode result) {
    // This branch leaves m_Handle alone, since a malformed request ends before it has one. A write
    // error means that Receive refused bytes, so it is reported as a size problem.
    if (result != CURLE_OK) {
        m_Answer = {.error = curl_easy_strerror(result == CURLE_WRITE_ERROR ? CURLE_FILESIZE_EXCEEDED : result)};
        return;
    }
    long status = 0;
    curl_easy_getinfo(m_Handle, CURLINFO_RESPONSE_CODE, &status);
    m_Answer = {static_cast<int>(status), std::move(m_Body)};
}

size_t HttpTransfer::Receive(char* bytes, size_t, size_t count, void* transfer) {
    auto& self = *static_cast<HttpTransfer*>(transfer);
    // Taking fewer bytes than came makes libcurl abort. With a limit of 10 and 8 held, a piece of
    // 3 is refused whole.
    if (self.m_Body.size() + count > self.m_SizeLimit) return 0;
    self.m_Body.append(bytes, count);
    return count;
}

/*
 * Wraps one libcurl transfer on a multi handle that the caller owns. The constructor adds the
 * transfer, AdvanceAll moves all of them forward, and the answer gathers in received until result
 * is set. libcurl holds a pointer to the exchange, so it must stay where it is, and all of this
 * belongs on one thread.
 */
#include "game/backend/transport/http_exchange.h"

namespace {
constexpr size_t LargestAnswer = 64 << 20;
}

HttpExchange::HttpExchange(CURLM* connections, const std::string& address, const std::string* body) : m_Connections(connections) {
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(m_Handle, option, value); };
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    if (!address.starts_with("https:")) set(CURLOPT_PROXY, "");  // what isn't encrypted stays on this machine
    set(CURLOPT_ACCEPT_ENCODING, "gzip");
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);
    set(CURLOPT_WRITEFUNCTION, Receive);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_PRIVATE, this);
    // A body makes it a POST. The empty Expect header keeps libcurl from waiting for the server's
    // consent before it sends a larger body.
    if (body) {
        for (const char* header : {"Content-Type: application/json", "Expect:"}) m_Headers = curl_slist_append(m_Headers, header);
        set(CURLOPT_HTTPHEADER, m_Headers);
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body->size()));
        set(CURLOPT_POSTFIELDS, body->data());
    }
    // libcurl never reports the end of a transfer that wasn't added, so its result is set here.
    if (curl_multi_add_handle(connections, m_Handle) != CURLM_OK) result = CURLE_FAILED_INIT;
}

HttpExchange::~HttpExchange() {
    // The handle has to leave the multi handle before its cleanup, and the headers must last as
    // long as the handle that uses them.
    curl_multi_remove_handle(m_Connections, m_Handle);
    curl_easy_cleanup(m_Handle);
    curl_slist_free_all(m_Headers);
}

void HttpExchange::AdvanceAll(CURLM* connections) {
    int count = 0;
    curl_multi_perform(connections, &count);
    while (const CURLMsg* message = curl_multi_info_read(connections, &count)) {
        void* exchange = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &exchange);
        if (message->msg == CURLMSG_DONE) static_cast<HttpExchange*>(exchange)->result = message->data.result;
    }
}

int64_t HttpExchange::BytesMoved() const {
    curl_off_t sent = 0;
    curl_easy_getinfo(m_Handle, CURLINFO_SIZE_UPLOAD_T, &sent);
    return sent + std::ssize(received);
}

size_t HttpExchange::Receive(char* bytes, size_t, size_t count, void* exchange) {
    std::string& received = static_cast<HttpExchange*>(exchange)->received;
    // Taking fewer bytes than were offered makes libcurl end the transfer with an error, so an
    // answer of more than 64 MiB, counted after unpacking, fails.
    if (received.size() + count > LargestAnswer) return 0;
    received.append(bytes, count);
    return count;
}

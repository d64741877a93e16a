#pragma once

#include <curl/curl.h>

#include <optional>
#include <string>

// One request of an HttpLine on its way. It follows no redirect, and checks certificates.
class HttpExchange {
public:
    HttpExchange(CURLM* connections, const std::string& address, const std::string* body);  // the body must outlive it
    HttpExchange(const HttpExchange&) = delete;
    ~HttpExchange();

    static void AdvanceAll(CURLM* connections);

    std::optional<CURLcode> result;  // once it has ended
    std::string received;

    int64_t BytesMoved() const;  // both ways

private:
    static size_t Receive(char* bytes, size_t, size_t count, void* exchange);

    CURLM* m_Connections;
    CURL* m_Handle = curl_easy_init();
    curl_slist* m_Headers = nullptr;
};

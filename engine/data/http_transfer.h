#pragma once

#include <curl/curl.h>

#include "engine/data/http.h"

// One request over the network. It moves on only inside Advance, which never waits.
class HttpTransfer {
public:
    explicit HttpTransfer(const HttpRequest& request);
    HttpTransfer(const HttpTransfer&) = delete;
    ~HttpTransfer();

    std::optional<HttpAnswer> Advance();  // the answer, once it is whole

private:
    void Configure(const HttpRequest& request);
    void End(CURLcode result);
    static size_t Receive(char* bytes, size_t, size_t count, void* transfer);

    std::shared_ptr<CURLM> m_Connections;
    CURL* m_Handle = nullptr;
    curl_slist* m_Headers = nullptr;
    size_t m_SizeLimit;
    std::string m_Body;
    std::optional<HttpAnswer> m_Answer;
};

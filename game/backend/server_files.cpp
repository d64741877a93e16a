/*
 * Fetches and uploads files and asks for the server's time, leaving the results in members that
 * callers poll. GetDownloadUrl starts a routine that asks until m_CurrentDownloadUrl is filled;
 * OnFetchJsonOutputFromServer then reads the text from there, so the address has to have arrived
 * first. Uploads report through a pair of flags. The time goes through GetFunction, which calls
 * either a function of the backend or a plain web address.
 */
#include "game/backend/server_files.h"

#include "engine/data/http.h"
#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/backend/awaited_answer.h"
#include "game/backend/retry_pause.h"
#include "game/backend/server_manager.h"
#include "game/backend/transport/backend.h"

namespace {
constexpr std::string_view OwnFunction = "backend:", AnyBytes = "application/octet-stream";

Backend& Client() { return ServerManager::Instance()->Client(); }

// month-day-year-hour-minute-second-millisecond
std::optional<DateTime> ParseServerTime(std::string_view text) {
    // A part that is no number becomes -1 and still counts towards the seven.
    std::vector<int> numbers;
    for (const std::string& part : Unicode::Split(text, "-")) numbers.push_back(Numbers::ParseInt(part).value_or(-1));
    if (numbers.size() != 7) return {};
    // The text begins with the month, From with the year: "3-14-2024-9-5-7-250" gives From(2024,
    // 3, 14, 9, 5, 7), and 0.25 seconds are added below.
    const auto second = DateTime::From(numbers[2], numbers[0], numbers[1], numbers[3], numbers[4], numbers[5]);
    if (!second || numbers[6] < 0 || numbers[6] > 999) return {};
    return *second + TimeSpan::FromSeconds(numbers[6] / 1000.0);
}
}  // namespace

std::string ServerFiles::GetAppBucketPath(ECountryRegion countryRegion) const {
    // Whatever is neither Asia nor EU gets the American bucket.
    if (countryRegion == ECountryRegion::Asia) return Join("gs://", bucketAsia, "/");
    return Join("gs://", countryRegion == ECountryRegion::EU ? bucketEU : bucketUSA, "/");
}

void ServerFiles::GetDownloadUrl(std::string_view filePath) {
    // The request for an earlier file would otherwise go on, and could put that file's address
    // where the new one is expected.
    m_AddressRequest.Stop();
    m_CurrentDownloadUrl.clear();
    m_AddressRequest = Start(*ServerManager::Instance(), AskForAddress(Join(m_MyStoragePath, filePath)));
}

Routine ServerFiles::AskForAddress(std::string fullPath) {
    for (int failures = 0;; ++failures) {
        const AwaitedAnswer address;
        Client().Address(fullPath, address);
        co_await address.Arrival();
        if (address->IsDone()) m_CurrentDownloadUrl = address->value.Root().Text();
        // An answer with an empty text counts as a failure too. The pauses are 1, 2, 4, 8, 16 and
        // from then on 30 seconds.
        if (IsDownloadUrl()) co_return;
        co_await RealSeconds(RetryPauseSeconds(failures));
    }
}

Routine ServerFiles::OnFetchJsonOutputFromServer() {
    // After a failure there is no text, rather than that of the file before.
    m_JsonOutput.reset();
    const HttpCall call = Http::Get(CurrentDownloadUrl());
    co_await Finished(call);
    if (call.Answer().IsSuccess()) m_JsonOutput = call.Answer().body;
}

void ServerFiles::WriteStorageScreenshot(std::string_view fileName, std::string bytes) {
    WriteToFile(Join(storageFolderScreenshots, fileName), std::move(bytes), "image/png");
}

void ServerFiles::WriteToFile(std::string_view filePath, std::string bytes, std::string_view contentType) {
    // Both flags are set before the call, so they can't overwrite its answer. The answer sets the
    // success first: who sees the upload ended can rely on it.
    m_IsUploadingFile = true;
    m_IsUploadSuccess = false;
    const auto onAnswer = [this](const Answer& answer) {
        m_IsUploadSuccess = answer.IsDone();
        m_IsUploadingFile = false;
    };
    Client().Upload(Join(m_MyStoragePath, filePath), bytes, contentType.empty() ? AnyBytes : contentType,
                    {*ServerManager::Instance(), onAnswer});
}

Routine ServerFiles::OnReceiveServerTime() {
    // The device's time stands in from the start, so it remains when the game is offline, the call
    // fails or the text can't be parsed.
    m_LogInDateTime = Clock::LocalNow();
    std::optional<std::string> text;
    if (ServerManager::Instance()->IsOnlineConnection()) co_await GetFunction(urlServerFunctionServerTime, &text);
    if (text) m_LogInDateTime = ParseServerTime(*text).value_or(m_LogInDateTime);
}

Routine ServerFiles::GetFunction(std::string address, std::optional<std::string>* text) {
    // Only what follows the prefix is passed on: "backend:/time" asks for "/time". On failure the
    // caller's text stays untouched, on both ways.
    if (address.starts_with(OwnFunction)) {
        const AwaitedAnswer answer;
        Client().Get(address.substr(OwnFunction.size()), answer);
        co_await answer.Arrival();
        if (answer->IsDone()) *text = answer->value.Root().AsText();
        co_return;
    }
    const HttpCall call({.address = address, .deadlineSeconds = serverRequestTimeout});
    co_await Finished(call);
    if (call.Answer().IsSuccess()) *text = call.Answer().body;
}

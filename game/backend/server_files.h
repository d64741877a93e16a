#pragma once

#include "engine/objects/component.h"
#include "engine/time/date_time.h"
#include "game/types/analytics_types.h"

// The part of the ServerManager that deals with files and plain web requests. Each operation reports through what its
// caller polls; one of a kind runs at a time.
class ServerFiles {
public:
    float serverRequestTimeout = 16;  // seconds
    std::string urlServerFunctionRequestHeaders = "backend:/headers", urlServerFunctionServerTime = "backend:/time";
    std::string storageFolderScreenshots = "Screenshots/";
    std::string bucketUSA = "files-usa", bucketEU = "files-eu", bucketAsia = "files-asia";

    std::string GetAppBucketPath(ECountryRegion countryRegion) const;
    const std::string& MyStoragePath() const { return m_MyStoragePath; }  // "gs://bucket/"

    // ---- The address of a file in the player's bucket. It is asked for again and again, until there is one.
    void GetDownloadUrl(std::string_view filePath);
    void GetScreenshotUrl(std::string_view fileName) { GetDownloadUrl(Join(storageFolderScreenshots, fileName)); }
    bool IsDownloadUrl() const { return !m_CurrentDownloadUrl.empty(); }
    const std::string& CurrentDownloadUrl() const { return m_CurrentDownloadUrl; }
    Routine OnFetchJsonOutputFromServer();  // the text at CurrentDownloadUrl; to be awaited
    const std::optional<std::string>& JsonOutput() const { return m_JsonOutput; }

    // ---- Uploads
    void WriteStorageScreenshot(std::string_view fileName, std::string bytes);
    void WriteToFile(std::string_view filePath, std::string bytes, std::string_view contentType = {});
    bool IsUploadingFile() const { return m_IsUploadingFile; }
    bool IsUploadSuccess() const { return m_IsUploadSuccess; }

    // ---- The backend's clock; the device's where it doesn't answer
    Routine OnReceiveServerTime();  // to be awaited
    DateTime LogInDateTime() const { return m_LogInDateTime; }
    DateTime NextDateTime() const { return m_LogInDateTime.Date() + TimeSpan::FromDays(1); }

protected:
    // The text that a function answers; none where it fails. One at "backend:" lies wherever the backend does.
    Routine GetFunction(std::string address, std::optional<std::string>* text);

    std::string m_MyStoragePath;

private:
    Routine AskForAddress(std::string fullPath);

    RoutineHandle m_AddressRequest;
    std::string m_CurrentDownloadUrl;
    std::optional<std::string> m_JsonOutput;
    bool m_IsUploadingFile = false, m_IsUploadSuccess = false;
    DateTime m_LogInDateTime;
};

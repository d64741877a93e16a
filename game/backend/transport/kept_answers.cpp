/*
 * Spares the transfer of values that haven't changed. A read carries the hash of the kept text as
 * its tag; a response with the same tag gets that text as its value, and one with another tag
 * replaces the file. The text waits in m_Open, so the response doesn't depend on the file any
 * more.
 */
#include "game/backend/transport/kept_answers.h"

#include "backend/core/codes.h"
#include "backend/core/content_files.h"

void KeptAnswers::OnRequest(int64_t number, BackendRequest& request) {
    if (m_Folder.empty() || request.operation != EBackendOperation::Read) return;
    Read& read = m_Open[number] = {.file = Codes::Hash(request.path) + ".json"};
    read.json = ContentFiles::Read({m_Folder}, read.file).value_or("");
    if (!read.json.empty()) request.tag = read.tag = Codes::Hash(read.json);
}

void KeptAnswers::OnResponse(int64_t number, BackendResponse& response) {
    // The entry goes even when the response has no tag, as after a failure, so m_Open doesn't
    // grow.
    const auto open = m_Open.extract(number);
    if (response.tag.empty()) return;
    if (open && response.tag == open.mapped().tag) {
        response.value = std::move(open.mapped().json);
    } else if (response.value.empty()) {
        response = {.error = "the answer can't be read"};  // it must not pass for a node that doesn't exist
    } else if (open) {
        std::error_code ignored;
        std::filesystem::create_directories(m_Folder, ignored);
        std::ofstream(std::filesystem::path(m_Folder) / open.mapped().file, std::ios::binary) << response.value;
    }
}

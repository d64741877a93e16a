/*
 * Appends each event as one line of JSON to a file, unless another sink has been put in its place.
 * When the next line would make the file too large, the file becomes the older one and a new one
 * begins, so two are kept at most. The consent is checked in the file sink's own Log, so a
 * replacement receives events whatever the consent is.
 */
#include "game/analytics/analytics_sink.h"

#include <map>

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/per_run.h"
#include "engine/time/date_time.h"

namespace {
class FileSink final : public AnalyticsSink {
public:
    void Log(const AnalyticsEvent& event) override {
        if (!IsCollectionEnabled()) return;
        const std::string line = LineOf(event);
        // Read once and then counted along, so that not every event reads the file. A file that
        // isn't there counts as empty.
        if (!m_Size) m_Size = Files::Read(File).value_or("").size();
        // With 131,000 bytes held, a line of 72 still fits and one of 73 starts a new file. An
        // empty file takes a line of any length, as moving it would make no room.
        if (*m_Size > 0 && *m_Size + line.size() > LargestFile) {
            // If the file can't be moved away, the event is dropped so that the file doesn't
            // outgrow its limit.
            if (!Files::Move(File, OlderFile) && Files::Exists(File)) return;
            m_Size = 0;
        }
        if (Files::Append(File, line)) *m_Size += line.size();
    }

    void SetUserProperty(std::string_view name, std::string_view value) override { m_User[std::string(name)] = value; }

    void Delete() {
        Files::Delete(File);
        Files::Delete(OlderFile);
        // Forgotten, so that the next event measures the file anew. The user properties stay.
        m_Size.reset();
    }

private:
    std::string LineOf(const AnalyticsEvent& event) const {
        JsonWriter json;
        json.BeginObject();
        json.Key("time"), json.Text(Clock::UtcNow().Format("yyyy-MM-dd'T'HH:mm:ss'Z'"));
        for (const auto& [name, value] : m_User) json.Key(name), json.Text(value);
        json.Key("event"), json.Text(event.name);
        json.Key("parameters"), json.BeginObject();
        // An empty value would leave a key with nothing after it; EventTable::SendAs drops those
        // beforehand.
        for (const auto& [name, value] : event.parameters) {
            json.Key(name);
            if (const auto* text = std::get_if<std::string>(&value)) json.Text(*text);
            if (const auto* number = std::get_if<int64_t>(&value)) json.Integer(*number);
            if (const auto* number = std::get_if<double>(&value)) json.Number(*number);
        }
        json.EndObject();
        json.EndObject();
        return json.Take() + "\n";
    }

    std::map<std::string, std::string> m_User;
    std::optional<size_t> m_Size;
};

PerRun<FileSink> file;
PerRun<bool> isCollecting;
// Not owned: it must be replaced by null before the sink it points to is destroyed.
constinit AnalyticsSink* replacement = nullptr;  // outlives a restart
}  // namespace

AnalyticsSink& AnalyticsSink::Current() { return replacement ? *replacement : *file; }

void AnalyticsSink::Replace(AnalyticsSink* sink) { replacement = sink; }

void AnalyticsSink::SetCollectionEnabled(bool isEnabled) { *isCollecting = isEnabled; }

bool AnalyticsSink::IsCollectionEnabled() { return *isCollecting; }

void AnalyticsSink::DeleteNotes() { file->Delete(); }

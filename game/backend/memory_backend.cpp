#include "game/backend/memory_backend.h"

namespace {
Answer AsObject(const MemoryBackend::Record& children) {
    JsonWriter json;
    json.BeginObject();
    for (const auto& [name, value] : children) {
        json.Key(name);
        json.Text(value);
    }
    json.EndObject();
    return {Outcome::Done, JsonDocument(json.Take())};
}
}  // namespace

void MemoryBackend::Send(const BackendCall& call) {
    if (isSilent) return;
    calls.push_back(call);
    const auto forced = intercept ? intercept(call) : std::nullopt;
    m_OnTheirWay.emplace(Time::RealUnits() + Time::ToUnits(delaySeconds), Arrival{call.id, forced ? *forced : Serve(call)});
}

std::vector<BackendTransport::Arrival> MemoryBackend::Receive(float waitSeconds) {
    std::vector<Arrival> arrivals;
    while (!m_OnTheirWay.empty() && m_OnTheirWay.begin()->first <= Time::RealUnits() + Time::ToUnits(waitSeconds)) {
        arrivals.push_back(std::move(m_OnTheirWay.extract(m_OnTheirWay.begin()).mapped()));
    }
    return arrivals;
}

Answer MemoryBackend::Serve(const BackendCall& call) {
    using enum BackendCall::EOperation;
    if (call.operation == Headers) return AsObject({{"country", country}});
    if (call.operation == SignIn) return AsObject({{"userId", userId}, {"isAnonymous", isAnonymous ? "true" : "false"}});
    if (isAnonymous || call.path != "users/" + call.userId) return {Outcome::Denied};
    return call.operation == Read ? ReadRecord(call.path) : UpdateRecord(call.path, call.changes);
}

Answer MemoryBackend::ReadRecord(const std::string& path) const {
    const auto found = records.find(path);
    return found == records.end() || found->second.empty() ? Answer{Outcome::Done} : AsObject(found->second);
}

Answer MemoryBackend::UpdateRecord(const std::string& path, const BackendCall::Changes& changes) {
    if (!std::ranges::all_of(changes, [](const auto& change) { return IsValidBackendKey(change.first); })) {
        return {Outcome::Failed, {}, "forbidden key"};
    }
    for (const auto& [name, value] : changes) {
        if (value) {
            records[path][name] = *value;
        } else {
            records[path].erase(name);
        }
    }
    return {Outcome::Done};
}

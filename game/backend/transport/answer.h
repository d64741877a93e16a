#pragma once

#include <functional>
#include <map>

#include "backend/core/protocol.h"
#include "engine/data/json.h"
#include "engine/objects/component.h"

struct Answer {
    Outcome outcome = Outcome::Failed;
    JsonDocument value;  // without a root where the node doesn't exist; children stand in the store's order
    std::string error;

    bool IsDone() const { return outcome == Outcome::Done; }
};

// Who hears the answer: {*this, [this](const Answer& answer) { … }}, or {} for nobody. An owner that is gone hears nothing.
class Reply {
public:
    using Handler = std::function<void(const Answer&)>;

    Reply() = default;
    Reply(Component& owner, Handler handler);
    explicit Reply(Handler handler) : m_Handler(std::move(handler)) {}  // for a listener that outlives the Backend

    void operator()(const Answer& answer) const;

private:
    Handler m_Handler;
};

// What is written to a node: a text, a number, a truth value, a subtree, or none, which removes it.
class StoreValue {
public:
    StoreValue() = default;
    StoreValue(std::nullopt_t) {}
    StoreValue(std::string_view text);
    StoreValue(const std::string& text) : StoreValue(std::string_view(text)) {}
    StoreValue(const char* text) : StoreValue(std::string_view(text)) {}
    StoreValue(const std::optional<std::string>& text) : StoreValue(text ? StoreValue(*text) : StoreValue()) {}
    StoreValue(int number) : m_Json(std::to_string(number)) {}
    StoreValue(int64_t number) : m_Json(std::to_string(number)) {}
    StoreValue(double number);
    StoreValue(bool isTrue) : m_Json(isTrue ? "true" : "false") {}
    StoreValue(Json read) : m_Json(read ? read.Serialized() : "null") {}  // as it was read, with all its children
    explicit StoreValue(const std::map<std::string, StoreValue, std::less<>>& children);

    const std::string& AsJson() const { return m_Json; }

private:
    std::string m_Json = "null";
};

using StoreChanges = std::map<std::string, StoreValue, std::less<>>;  // by path below the updated node

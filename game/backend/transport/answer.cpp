/*
 * Wraps a listener so that it is called only while its component lives, and turns values into JSON
 * text once, when a StoreValue is made; a subtree joins the finished texts of its children.
 */
#include "game/backend/transport/answer.h"

namespace {
std::string Written(auto write, auto value) {
    JsonWriter writer;
    (writer.*write)(value);
    return writer.Take();
}
}  // namespace

Reply::Reply(Component& owner, Handler handler)
    : m_Handler([owner = Ref<Component>(&owner), handler = std::move(handler)](const Answer& answer) {
          // The Ref is tested at each call; a plain pointer would dangle once the owner is gone.
          if (owner) handler(answer);
      }) {}

void Reply::operator()(const Answer& answer) const {
    if (m_Handler) m_Handler(answer);
}

StoreValue::StoreValue(std::string_view text) : m_Json(Written(&JsonWriter::Text, text)) {}
StoreValue::StoreValue(double number) : m_Json(Written(static_cast<void (JsonWriter::*)(double)>(&JsonWriter::Number), number)) {}

StoreValue::StoreValue(const std::map<std::string, StoreValue, std::less<>>& children) {
    JsonWriter writer;
    writer.BeginObject();
    for (const auto& [key, child] : children) {
        writer.Key(key);
        writer.Raw(child.AsJson());
    }
    writer.EndObject();
    m_Json = writer.Take();
}

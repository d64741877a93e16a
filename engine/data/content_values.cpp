/*
 * Parses JSON and puts in the values that it refers to. ParseJson hands a document to ValueFiller,
 * which walks it and looks up each place with FindValue; ValueFile reads the file that the place's
 * first key names and keeps it in valueFiles. Value files are parsed without this step, so
 * references inside them stay plain text.
 */
#include <boost/json.hpp>

#include "engine/data/content.h"
#include "engine/data/log.h"
#include "engine/data/per_run.h"

namespace {
PerRun<std::map<std::string, JsonDocument, std::less<>>> valueFiles;

// Cuts the first key off `place`: "ui/Title" gives "ui" and leaves "Title". The last key has no
// slash after it, and the min keeps the cut within the text.
std::string_view TakeKey(std::string_view& place) {
    const std::string_view key = place.substr(0, place.find('/'));
    place.remove_prefix(std::min(key.size() + 1, place.size()));
    return key;
}

Json ValueFile(std::string_view name) {
    auto file = valueFiles->find(name);
    if (file == valueFiles->end()) {
        // A file that can't be read is kept as a document of empty text, so it isn't looked for
        // again.
        file = valueFiles->emplace(name, JsonDocument(Content::Read(Join("values/", name, ".json")).value_or(""))).first;
    }
    return file->second.Root();
}

Json FindValue(std::string_view place, std::string_view source) {
    std::string_view rest = place;
    const Json file = ValueFile(TakeKey(rest));
    Json value = file;
    while (value && !rest.empty()) {
        const std::string_view key = TakeKey(rest);
        // One digit picks an item of a list: "3" gives the fourth.
        const bool isIndex = value.IsList() && key.size() == 1;
        value = isIndex ? value[static_cast<size_t>(key[0] - '0')] : value[key];
    }
    if (!value) Log::Fault(source, ": nothing stands at \"@", place, "\"", file ? "" : "; has tools/make run?");
    return value;
}
}  // namespace

// Changes a freshly parsed document in place, so that no reader has to know of references.
class ValueFiller {
public:
    static void FillIn(const JsonDocument& document, std::string_view source) {
        ValueFiller(source).Fill(const_cast<boost::json::value&>(*document.Root().m_Value));
    }

private:
    explicit ValueFiller(std::string_view source) : m_Source(source) {}

    void Fill(boost::json::value& value) const {
        // Must be tested before the single "@": "@@home" becomes the text "@home".
        if (auto* text = value.if_string(); text && text->starts_with("@@")) {
            text->erase(0, 1);
        } else if (text && text->starts_with('@')) {
            // The copy isn't searched for further references. An unknown place leaves the text as
            // it was.
            if (const Json found = FindValue(std::string_view(*text).substr(1), m_Source)) value = *found.m_Value;
        } else if (auto* list = value.if_array()) {
            for (auto& item : *list) Fill(item);
        } else if (auto* object = value.if_object()) {
            for (auto& member : *object) Fill(member.value());
            if (object->contains("@")) TakeFields(*object);
        }
    }

    void TakeFields(boost::json::object& object) const {
        // A copy, because the erase below destroys the original.
        const boost::json::value places = object["@"];
        object.stable_erase("@");
        if (!places.is_array()) return TakeFields(object, Json(&places).Text());
        for (const auto& place : places.get_array()) TakeFields(object, Json(&place).Text());
    }

    void TakeFields(boost::json::object& object, std::string_view place) const {
        const Json fields = FindValue(place, m_Source);
        if (fields && !fields.IsObject()) return Log::Fault(m_Source, ": \"@", place, "\" has no fields");
        for (const auto [key, value] : fields) {
            const bool namesTextObject = !key.empty() && std::isupper(static_cast<unsigned char>(key[0]));
            // emplace leaves a key that is already there, so the object's own fields win, and
            // after them the earlier of several places.
            if (!namesTextObject) object.emplace(key, *value.m_Value);
        }
    }

    std::string_view m_Source;
};

JsonDocument Content::ParseJson(std::string_view text, std::string_view source) {
    JsonDocument document(text);
    if (!document.Root()) {
        Log::Fault(source, ": ", document.Error());
    } else if (text.find("\"@") != std::string_view::npos) {
        ValueFiller::FillIn(document, source);
    }
    return document;
}

Json Content::Value(std::string_view place) { return FindValue(place, "Content::Value"); }

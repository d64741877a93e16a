/*
 * Reads and writes typed values as JSON. Fields pairs each member's offset with the functions of
 * its type: Fields::Read looks up every key and hands the value to that type's codec, down to the
 * plain codecs at the end. Reading goes along and knows the place, so a bad value is reported
 * through Wrong and the pass goes on. ReadStoredJson is the way in for stored text.
 */
#include "engine/data/reflection.h"

#include <charconv>
#include <limits>

namespace {
// Stores a value only if it was read and fits; otherwise the old one stays.
template <class Target, class Source>
void Take(Target& value, std::optional<Source> read, Reading& reading, std::string_view expected) {
    if (!read) return reading.Wrong(Join("expected ", expected));
    if constexpr (std::is_arithmetic_v<Target>) {
        using Limits = std::numeric_limits<Target>;
        // Checked before the cast, which could change the number: 3000000000 is refused for an
        // int. It takes lowest(), as min() of a float is its smallest positive value.
        if (*read < Limits::lowest() || *read > Limits::max()) return reading.Wrong("out of range");
    }
    value = static_cast<Target>(std::move(*read));
}

// Numbers beyond the end of a shorter list keep their value, such as z for [x, y]. Each number is
// checked by itself, so one bad item doesn't stop the others.
void ReadNumbers(std::initializer_list<float*> numbers, size_t least, Json json, Reading& reading, std::string_view expected) {
    const size_t count = json.Size();
    if (!reading.Expect(json.IsList() && count >= least && count <= numbers.size(), expected)) return;
    for (size_t index = 0; index < count; ++index) Codec<float>::Read(*numbers.begin()[index], json[index], reading);
}

void WriteNumbers(std::initializer_list<float> numbers, JsonWriter& writer) {
    writer.BeginList();
    for (const float number : numbers) writer.Number(number);
    writer.EndList();
}
}  // namespace

// An empty name means that no member has this value; ReadEnum relies on that.
std::string_view EnumMembers::NameOf(int value) const {
    const auto found = std::ranges::find(*this, value, &EnumMember::value);
    return found == end() ? "" : found->name;
}

std::optional<int> EnumMembers::ValueOf(std::string_view name) const {
    const auto found = std::ranges::find(*this, name, &EnumMember::name);
    return found == end() ? std::nullopt : std::optional(found->value);
}

// The arguments of value_or are worked out in any case, so front() needs at least one member even
// where "MaxCount" exists.
int EnumMembers::Sentinel() const { return ValueOf("MaxCount").value_or(ValueOf("Max").value_or(front().value)); }

int ReadEnum(const EnumMembers& members, int before, Json json, Reading& reading) {
    if (const auto value = members.ValueOf(json.Text())) return *value;
    const auto number = json.AsInteger();
    // The cast there and back refuses numbers beyond int, which could otherwise wrap round to a
    // valid member.
    if (number && *number == static_cast<int>(*number) && !members.NameOf(static_cast<int>(*number)).empty()) {
        return static_cast<int>(*number);
    }
    reading.Wrong(reading.IsContent() ? Join("unknown member ", json.Serialized()) : "unknown member");
    // Stored data with an unknown member gets the sentinel, not the earlier value, so the caller
    // can tell that something unknown was there.
    return reading.IsContent() ? before : members.Sentinel();
}

void Reading::Wrong(std::string_view what) {
    // Counts at the innermost place only. A bad price inside a hat is thus no refusal of the hat,
    // and an optional hat that is being read stays.
    ++(m_At ? m_At->m_Refusals : m_Refusals);
    std::string keys;
    // Runs from the innermost place outwards, so each part goes in front: "price", 2 and "hats"
    // make ".hats[2].price", which then loses its first point.
    for (const At* at = m_At; at; at = at->m_Outer) {
        keys.insert(0, at->m_Key.empty() ? Join("[", at->m_Index, "]") : Join(".", at->m_Key));
    }
    std::string place = Place() + keys;
    if (place.starts_with('.')) place.erase(0, 1);
    Log::Write(IsContent() ? ELogLevel::Fault : ELogLevel::Warning, Join(m_Source, ": ", place, place.empty() ? "" : ": ", what));
}

bool Reading::Expect(bool holds, std::string_view expected) {
    if (!holds) Wrong(Join("expected ", expected));
    return holds;
}

Object* Reading::Resolve(std::string_view) {
    Wrong("only scenes and templates can refer to objects");
    return nullptr;
}

// Keeps the address of the type, which must outlive the table; valueTypeOf lasts as long as the
// program.
void Fields::Add(std::string_view memberName, const ValueType& type, ptrdiff_t offset) {
    std::string name(memberName);
    if (name.starts_with("m_")) {
        name.erase(0, 2);
        name[0] = static_cast<char>(std::tolower(name[0]));
    }
    push_back({std::move(name), &type, offset});
}

const Field* Fields::Find(std::string_view name) const {
    const auto found = std::ranges::find(*this, name, &Field::name);
    return found == end() ? nullptr : &*found;
}

// Walks the keys of the JSON, not the fields, so a field that isn't mentioned keeps its value.
void Fields::Read(void* record, Json json, Reading& reading) const {
    if (!reading.Expect(json.IsObject(), "an object")) return;
    for (const auto [key, value] : json) {
        const Reading::At at(reading, key);
        const Field* field = Find(key);
        if (!field && reading.IsContent()) reading.Wrong("unknown field");
        // A stored null leaves the field alone, even an optional one. In content it goes to the
        // codec, which empties an optional.
        if (field && (reading.IsContent() || !value.IsNull())) field->type->read(field->In(record), value, reading);
    }
}

void Fields::Write(const void* record, JsonWriter& writer) const {
    writer.BeginObject();
    for (const Field& field : *this) {
        writer.Key(field.name);
        field.type->write(field.In(record), writer);
    }
    writer.EndObject();
}

void Fields::Relink(void* record) const {
    for (const Field& field : *this) field.type->relink(field.In(record));
}

bool ReadStoredJson(void* value, const ValueType& type, bool isList, std::string_view text, std::string_view source) {
    Reading reading(source, Reading::EKind::Stored);
    JsonDocument document(text);
    // A record given "[1,2]" is parsed again as {"array":[1,2]}. The root is taken only
    // afterwards, from the document that stays.
    if (!isList && document.Root().IsList()) document = JsonDocument(Join("{\"array\":", text, "}"));
    const Json json = isList && document.Root().IsObject() ? document.Root()["array"] : document.Root();
    // Only a root of the wrong kind gives false. Bad values further in are reported, and the
    // result is still true.
    if (!reading.Expect(isList ? json.IsList() : json.IsObject(), isList ? "a JSON list" : "a JSON object")) return false;
    type.read(value, json, reading);
    return true;
}

void Codec<bool>::Read(bool& value, Json json, Reading& reading) { Take(value, json.AsBool(), reading, "true or false"); }
void Codec<int>::Read(int& value, Json json, Reading& reading) { Take(value, json.AsInteger(), reading, "a whole number"); }
void Codec<int64_t>::Read(int64_t& value, Json json, Reading& reading) {
    Take(value, json.AsInteger(), reading, "a whole number");
}
void Codec<float>::Read(float& value, Json json, Reading& reading) { Take(value, json.AsNumber(), reading, "a number"); }
void Codec<double>::Read(double& value, Json json, Reading& reading) { Take(value, json.AsNumber(), reading, "a number"); }
void Codec<std::string>::Read(std::string& value, Json json, Reading& reading) {
    if (!json.IsText()) return Take(value, json.AsText(), reading, "a text");
    value = json.Text();
}
void Codec<Vector2>::Read(Vector2& v, Json json, Reading& reading) { ReadNumbers({&v.x, &v.y}, 2, json, reading, "[x, y]"); }
void Codec<Vector3>::Read(Vector3& v, Json json, Reading& reading) {
    ReadNumbers({&v.x, &v.y, &v.z}, 2, json, reading, "[x, y] or [x, y, z]");
}

void Codec<Color>::Read(Color& color, Json json, Reading& reading) {
    constexpr std::string_view expected = "a colour like \"#ffeeaa\"";
    if (json.IsList() && json.Size() == 2 && json[0].IsText()) {  // ["@look/paints/ink", 0.4]
        // The colour comes first, as it sets an alpha of its own, which the second item then
        // replaces.
        Read(color, json[0], reading);
        return Codec<float>::Read(color.a, json[1], reading);
    }
    if (json.IsList()) return ReadNumbers({&color.r, &color.g, &color.b, &color.a}, 3, json, reading, expected);
    const std::string_view text = json.Text();
    uint32_t bits = 0;
    const char* end = text.data() + text.size();
    // The size is tested before text[0] is touched, and from_chars must reach the end, so
    // "#ffeeag" is refused.
    const bool isHex =
        (text.size() == 7 || text.size() == 9) && text[0] == '#' && std::from_chars(&text[1], end, bits, 16).ptr == end;
    if (!reading.Expect(isHex, expected)) return;
    // Six digits get full alpha: "#ffeeaa" becomes 0xffeeaaff, whose channels are 1, 238/255,
    // 170/255 and 1.
    if (text.size() == 7) bits = bits << 8 | 0xff;
    const auto channel = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
    color = {channel(24), channel(16), channel(8), channel(0)};
}

void Codec<bool>::Write(const bool& value, JsonWriter& writer) { writer.Bool(value); }
void Codec<int>::Write(const int& value, JsonWriter& writer) { writer.Integer(value); }
void Codec<int64_t>::Write(const int64_t& value, JsonWriter& writer) { writer.Integer(value); }
void Codec<float>::Write(const float& value, JsonWriter& writer) { writer.Number(value); }
void Codec<double>::Write(const double& value, JsonWriter& writer) { writer.Number(value); }
void Codec<std::string>::Write(const std::string& value, JsonWriter& writer) { writer.Text(value); }
void Codec<Vector2>::Write(const Vector2& v, JsonWriter& writer) { WriteNumbers({v.x, v.y}, writer); }
void Codec<Vector3>::Write(const Vector3& v, JsonWriter& writer) { WriteNumbers({v.x, v.y, v.z}, writer); }
// Four numbers instead of hex digits, so channels aren't rounded to 255 steps; the list form of
// Read takes them back.
void Codec<Color>::Write(const Color& c, JsonWriter& writer) { WriteNumbers({c.r, c.g, c.b, c.a}, writer); }

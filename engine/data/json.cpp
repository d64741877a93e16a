/*
 * Reads JSON through Boost.JSON and writes it by hand. A JsonDocument parses the whole text into
 * one tree and keeps either the root or an error. Json values are bare pointers into that tree, so
 * they and the views from Text hold only while a copy of the document lives. JsonWriter appends to
 * a single string, and its last character alone decides whether a comma is due.
 */
#include "engine/data/json.h"

#include <boost/json.hpp>
#include <charconv>

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"

namespace {
constexpr size_t DeepestNesting = 128;
constexpr std::string_view ByteOrderMark = "\xef\xbb\xbf";

template <class Number>
void WriteNumber(JsonWriter& writer, Number number) {
    char text[32];
    // 32 characters are enough: an int64_t takes at most 20, and the shortest form of a double at
    // most 24.
    writer.Raw({text, std::to_chars(text, text + sizeof text, number).ptr});
}
}  // namespace

Json::EKind Json::Kind() const {
    if (!m_Value) return EKind::Absent;
    switch (m_Value->kind()) {
        case boost::json::kind::null: return EKind::Null;
        case boost::json::kind::bool_: return EKind::Bool;
        case boost::json::kind::string: return EKind::Text;
        case boost::json::kind::array: return EKind::List;
        case boost::json::kind::object: return EKind::Object;
        // Signed, unsigned and floating-point values are one kind here.
        default: return EKind::Number;
    }
}

std::optional<bool> Json::AsBool() const {
    if (Kind() == EKind::Bool) return m_Value->get_bool();
    return Numbers::ParseBool(Text());
}

std::optional<int64_t> Json::AsInteger() const {
    if (m_Value && m_Value->is_int64()) return m_Value->get_int64();
    // Whole numbers are tried before the detour through double, which is exact only up to 2^53.
    // What remains is cut toward zero: "-2.9" gives -2.
    if (const auto whole = Numbers::ParseInt64(Text())) return whole;
    const auto number = AsNumber();
    // Casting a double outside the range of int64_t is undefined. An unsigned 9223372036854775808
    // is 2^63 and gives none.
    if (!number || std::abs(*number) >= 0x1p63) return {};
    return static_cast<int64_t>(*number);
}

std::optional<double> Json::AsNumber() const {
    const auto number = IsNumber() ? m_Value->to_number<double>() : Numbers::ParseDouble(Text());
    return number && std::isfinite(*number) ? number : std::nullopt;
}

std::optional<std::string> Json::AsText() const {
    if (IsText()) return std::string(Text());
    // Boost would write 1.5 as 1.5E0; the writer gives "1.5", and "3" for 3.0.
    if (m_Value && m_Value->is_double()) {
        JsonWriter writer;
        writer.Number(m_Value->get_double());
        return writer.Take();
    }
    if (IsNumber() || Kind() == EKind::Bool) return Serialized();
    return {};
}

std::string_view Json::Text() const { return IsText() ? std::string_view(m_Value->get_string()) : ""; }

std::string Json::Serialized() const { return m_Value ? boost::json::serialize(*m_Value) : ""; }

size_t Json::Size() const {
    if (IsList()) return m_Value->get_array().size();
    return IsObject() ? m_Value->get_object().size() : 0;
}

Json Json::operator[](size_t index) const { return IsList() ? Json(m_Value->get_array().if_contains(index)) : Json(); }

Json Json::operator[](std::string_view key) const { return IsObject() ? Json(m_Value->get_object().if_contains(key)) : Json(); }

JsonMember Json::Member(size_t index) const {
    // A list, an absent value and an index past the end all go through operator[], which answers
    // absent where there is nothing.
    if (!IsObject() || index >= Size()) return {"", (*this)[index]};
    const auto& member = m_Value->get_object().begin()[index];
    return {member.key(), Json(&member.value())};
}

JsonDocument::JsonDocument(std::string_view text) {
    // The parser would reject the mark as a bad first character.
    if (text.starts_with(ByteOrderMark)) text.remove_prefix(ByteOrderMark.size());
    boost::json::parse_options options;
    options.max_depth = DeepestNesting;
    options.allow_comments = options.allow_trailing_commas = true;
    unsigned char scratch[4096];
    boost::json::parser parser({}, options, scratch);
    // The tree's memory comes from blocks that are freed together, and the value shares ownership
    // of them. The scratch buffer serves only the parser, so it may end with this constructor.
    parser.reset(boost::json::make_shared_resource<boost::json::monotonic_resource>(text.size() * 2));
    boost::json::error_code error;
    const size_t read = parser.write(text.data(), text.size(), error);
    if (error) {
        m_Error = Join("line ", 1 + std::ranges::count(text.substr(0, read), '\n'), ": ", error.message());
        return;
    }
    m_Root = std::make_shared<boost::json::value>(parser.release());
}

void JsonWriter::Key(std::string_view key) {
    Text(key);
    m_Text += ':';
}

void JsonWriter::Integer(int64_t value) { WriteNumber(*this, value); }
// JSON has no infinity or NaN, so they become 0. The float overload keeps 0.1f as 0.1 instead of
// the long digits of its double.
void JsonWriter::Number(float value) { WriteNumber(*this, std::isfinite(value) ? value : 0); }
void JsonWriter::Number(double value) { WriteNumber(*this, std::isfinite(value) ? value : 0); }

void JsonWriter::Text(std::string_view text) {
    // The opening quote goes through Raw, which sets the comma; the rest is appended directly, so
    // no comma can get inside the text.
    Open('"');
    for (size_t offset = 0; offset < text.size();) {
        const char32_t letter = Unicode::Next(text, offset);  // a byte that is no UTF-8 would make the whole unreadable
        switch (letter) {
            case '"': m_Text += "\\\""; break;
            case '\\': m_Text += "\\\\"; break;
            case '\n': m_Text += "\\n"; break;
            case '\r': m_Text += "\\r"; break;
            case '\t': m_Text += "\\t"; break;
            default:
                if (letter >= ' ') {
                    m_Text += Unicode::Encode(letter);
                } else {
                    m_Text += Join("\\u00", letter < 16 ? '0' : '1', "0123456789abcdef"[letter % 16]);
                }
        }
    }
    m_Text += '"';
}

void JsonWriter::Raw(std::string_view json) {
    // A comma is due unless the value is the first in its bracket or follows its key. After {"a":1
    // the key b gives {"a":1,"b": and its value then gets none.
    if (!m_Text.empty() && m_Text.back() != '{' && m_Text.back() != '[' && m_Text.back() != ':') m_Text += ',';
    m_Text += json;
}

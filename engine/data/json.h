#pragma once

#include <boost/json/fwd.hpp>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct JsonMember;

// A view of a value in a JsonDocument. Asking for what isn't there gives an absent value, never an exception.
class Json {
public:
    enum class EKind { Absent, Null, Bool, Number, Text, List, Object };

    Json() = default;
    explicit Json(const boost::json::value* value) : m_Value(value) {}

    explicit operator bool() const { return m_Value; }
    EKind Kind() const;
    bool IsNull() const { return Kind() == EKind::Null; }
    bool IsNumber() const { return Kind() == EKind::Number; }
    bool IsText() const { return Kind() == EKind::Text; }
    bool IsList() const { return Kind() == EKind::List; }
    bool IsObject() const { return Kind() == EKind::Object; }

    // Numbers, truth values and texts stand for each other: "3" is 3, "True" is true.
    std::optional<bool> AsBool() const;
    std::optional<int64_t> AsInteger() const;  // exact in all 64 bits; a fraction is cut off
    std::optional<double> AsNumber() const;    // always finite
    std::optional<std::string> AsText() const;
    std::string_view Text() const;  // empty unless it is a text
    std::string Serialized() const;

    size_t Size() const;  // of a list or an object
    Json operator[](size_t index) const;
    Json operator[](std::string_view key) const;
    JsonMember Member(size_t index) const;  // in the order of the text; a list's have no keys

    // for (auto [key, value] : json) walks an object or a list.
    struct Iterator {
        const boost::json::value* of;
        size_t index;
        JsonMember operator*() const;
        void operator++() { ++index; }
        bool operator==(const Iterator&) const = default;
    };
    Iterator begin() const { return {m_Value, 0}; }
    Iterator end() const { return {m_Value, Size()}; }

private:
    friend class ValueFiller;
    const boost::json::value* m_Value = nullptr;
};

struct JsonMember {
    std::string_view key;
    Json value;
};
inline JsonMember Json::Iterator::operator*() const { return Json(of).Member(index); }

class JsonDocument {
public:
    JsonDocument() = default;
    explicit JsonDocument(std::string_view text);  // comments and trailing commas are allowed

    Json Root() const { return Json(m_Root.get()); }  // absent for a bad text
    const std::string& Error() const { return m_Error; }

private:
    std::shared_ptr<const boost::json::value> m_Root;
    std::string m_Error;
};

// Writes JSON without blanks and sets the commas.
class JsonWriter {
public:
    void BeginObject() { Open('{'); }
    void EndObject() { m_Text += '}'; }
    void BeginList() { Open('['); }
    void EndList() { m_Text += ']'; }
    void Key(std::string_view key);

    void Null() { Raw("null"); }
    void Bool(bool value) { Raw(value ? "true" : "false"); }
    void Integer(int64_t value);
    void Number(float value);  // the shortest form that reads back
    void Number(double value);
    void Text(std::string_view text);
    void Raw(std::string_view json);

    std::string Take() { return std::move(m_Text); }

private:
    void Open(char bracket) { Raw({&bracket, 1}); }

    std::string m_Text;
};

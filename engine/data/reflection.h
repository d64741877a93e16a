#pragma once

#include <array>
#include <bit>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/enums.h"
#include "engine/data/json.h"
#include "engine/data/math.h"

class EventBase;
class Object;

// One pass over data: knows where it is, for the line that reports what is wrong there.
class Reading {
public:
    enum class EKind {
        Content,  // our own files: whatever is unknown or malformed is a fault
        Stored,   // saves, tables, answers: unknown keys are passed over, bad values keep their default with a warning
    };

    Reading(std::string_view source, EKind kind) : m_Source(source), m_Kind(kind) {}
    virtual ~Reading() = default;

    bool IsContent() const { return m_Kind == EKind::Content; }
    void Wrong(std::string_view what);  // "owl.json: Owl/Lid:SpriteRenderer.sprite: " + what
    bool Expect(bool holds, std::string_view expected);
    // How often the value at the present place was wrong as a whole; what lies inside it doesn't count.
    int Refusals() const { return m_At ? m_At->m_Refusals : m_Refusals; }
    // The object at a path of a scene file; reports it when there is none.
    virtual Object* Resolve(std::string_view path);

    // Adds a key or an index to the place for as long as it lives.
    class At {
    public:
        At(Reading& reading, std::string_view key, size_t index = 0)
            : m_Reading(reading), m_Outer(reading.m_At), m_Key(key), m_Index(index) {
            reading.m_At = this;
        }
        ~At() { m_Reading.m_At = m_Outer; }

    private:
        friend Reading;
        Reading& m_Reading;
        const At* m_Outer;
        std::string_view m_Key;
        size_t m_Index;
        mutable int m_Refusals = 0;
    };

protected:
    virtual std::string Place() const { return ""; }

private:
    std::string_view m_Source;
    EKind m_Kind;
    const At* m_At = nullptr;
    int m_Refusals = 0;
};

// What can be done with a value of one type without knowing the type.
struct ValueType {
    void (*read)(void* value, Json json, Reading& reading);
    void (*write)(const void* value, JsonWriter& writer);
    void (*assign)(void* value, const void* from);
    void (*relink)(void* value);  // after a template was copied: turns references into it towards the copy
    bool isEvent;
};

struct Field {
    std::string name;
    const ValueType* type;
    ptrdiff_t offset;

    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

struct Fields : std::vector<Field> {
    void Add(std::string_view memberName, const ValueType& type, ptrdiff_t offset);  // m_FontSize is "fontSize" in data
    template <class T, class Value, class Base>
    void Add(std::string_view memberName, Value Base::*member);

    const Field* Find(std::string_view name) const;
    void Read(void* record, Json json, Reading& reading) const;
    void Write(const void* record, JsonWriter& writer) const;
    void Relink(void* record) const;
};

// A class whose declaration lists private members says:  friend Declaration<Slider>;
template <class T>
struct Declaration;

template <class T>
const Fields& FieldsOf();

// A plain record's fields, inherited ones too, in the order in which they are written.
// In one .cpp, outside any namespace and above its first use:  RECORD(Hat, id, price)
#define RECORD(Type, ...)                                       \
    template <>                                                 \
    struct Declaration<Type> {                                  \
        using Self = Type;                                      \
        static Fields List() {                                  \
            Fields fields;                                      \
            FOR_EACH(RECORD_FIELD, __VA_ARGS__)                 \
            return fields;                                      \
        }                                                       \
    };                                                          \
    template <>                                                 \
    const Fields& FieldsOf<Type>() {                            \
        static const Fields fields = Declaration<Type>::List(); \
        return fields;                                          \
    }
#define RECORD_FIELD(name) fields.Add<Self>(#name, &Self::name);

// How a type is read, written and relinked. A class with a form of its own has the members ReadFrom(Json, Reading&),
// and where it needs them WriteTo(JsonWriter&) and Relink(); every other class is taken for a RECORD.
template <class T>
struct Codec {
    static constexpr bool HasOwnForm = requires(T value, Reading& reading) { value.ReadFrom(Json(), reading); };

    static void Read(T& value, Json json, Reading& reading) {
        if constexpr (HasOwnForm) {
            value.ReadFrom(json, reading);
        } else {
            FieldsOf<T>().Read(&value, json, reading);
        }
    }
    static void Write(const T& value, JsonWriter& writer) {
        if constexpr (requires { value.WriteTo(writer); }) {
            value.WriteTo(writer);
        } else if constexpr (HasOwnForm) {
            writer.Null();
        } else {
            FieldsOf<T>().Write(&value, writer);
        }
    }
    static void Relink(T& value) {
        if constexpr (requires { value.Relink(); }) {
            value.Relink();
        } else if constexpr (!HasOwnForm) {
            FieldsOf<T>().Relink(&value);
        }
    }
};

#define PLAIN_CODEC(Type)                                           \
    template <>                                                     \
    struct Codec<Type> {                                            \
        static void Read(Type& value, Json json, Reading& reading); \
        static void Write(const Type& value, JsonWriter& writer);   \
        static void Relink(Type&) {}                                \
    };
PLAIN_CODEC(bool)
PLAIN_CODEC(int)
PLAIN_CODEC(int64_t)
PLAIN_CODEC(float)
PLAIN_CODEC(double)
PLAIN_CODEC(std::string)
PLAIN_CODEC(Vector2)  // [x, y]
PLAIN_CODEC(Vector3)  // [x, y, z], or [x, y] and z stays
PLAIN_CODEC(Color)
#undef PLAIN_CODEC

int ReadEnum(const EnumMembers& members, int before, Json json, Reading& reading);

// Read by name or number, written by name.
template <class E>
requires std::is_enum_v<E>
struct Codec<E> {
    static void Read(E& value, Json json, Reading& reading) {
        value = static_cast<E>(ReadEnum(MembersOf<E>(), static_cast<int>(value), json, reading));
    }
    static void Write(E value, JsonWriter& writer) { writer.Text(Enum::Name(value)); }
    static void Relink(E&) {}
};

template <class List>
struct ListCodec {
    static constexpr bool IsList = true;
    using Item = typename List::value_type;

    static void Read(List& list, Json json, Reading& reading) {
        if (!reading.Expect(json.IsList(), "a list")) return;
        if constexpr (requires { list.clear(); }) {
            list.clear();
            list.resize(json.Size());
        }
        if (!reading.Expect(json.Size() <= list.size(), "a shorter list")) return;
        for (size_t index = 0, count = json.Size(); index < count; ++index) {
            const Reading::At at(reading, "", index);
            Item item = std::move(list[index]);  // a list of bool has no item to refer to
            Codec<Item>::Read(item, json[index], reading);
            list[index] = std::move(item);
        }
    }
    static void Write(const List& list, JsonWriter& writer) {
        writer.BeginList();
        for (const Item& item : list) Codec<Item>::Write(item, writer);
        writer.EndList();
    }
    static void Relink(List& list) {
        if constexpr (std::is_class_v<Item>) {
            for (Item& item : list) Codec<Item>::Relink(item);
        }
    }
};
template <class T>
struct Codec<std::vector<T>> : ListCodec<std::vector<T>> {};
template <class T, size_t Count>
struct Codec<std::array<T, Count>> : ListCodec<std::array<T, Count>> {};

// Keeps "none" apart from an empty text or list.
template <class T>
struct Codec<std::optional<T>> {
    static void Read(std::optional<T>& value, Json json, Reading& reading) {
        if (json.IsNull()) return value.reset();
        if (value) return Codec<T>::Read(*value, json, reading);
        const int refusals = reading.Refusals();
        Codec<T>::Read(value.emplace(), json, reading);
        if (reading.Refusals() != refusals) value.reset();
    }
    static void Write(const std::optional<T>& value, JsonWriter& writer) {
        if (!value) return writer.Null();
        Codec<T>::Write(*value, writer);
    }
    static void Relink(std::optional<T>& value) {
        if (value) Codec<T>::Relink(*value);
    }
};

// An object whose keys are texts or the members of an enumeration. Reading adds to what is there.
template <class Key, class T, class Order>
struct Codec<std::map<Key, T, Order>> {
    static void Read(std::map<Key, T, Order>& table, Json json, Reading& reading) {
        if (!reading.Expect(json.IsObject(), "an object")) return;
        for (const auto [name, value] : json) {
            const Reading::At at(reading, name);
            if constexpr (std::is_enum_v<Key>) {
                const auto key = Enum::Find<Key>(name);
                if (reading.Expect(key.has_value(), "a known key")) Codec<T>::Read(table[*key], value, reading);
            } else {
                Codec<T>::Read(table[Key(name)], value, reading);
            }
        }
    }
    static void Write(const std::map<Key, T, Order>& table, JsonWriter& writer) {
        writer.BeginObject();
        for (const auto& [key, value] : table) {
            if constexpr (std::is_enum_v<Key>) {
                writer.Key(Enum::Name(key));
            } else {
                writer.Key(key);
            }
            Codec<T>::Write(value, writer);
        }
        writer.EndObject();
    }
    static void Relink(std::map<Key, T, Order>& table) {
        for (auto& entry : table) Codec<T>::Relink(entry.second);
    }
};

template <class T>
inline constexpr ValueType valueTypeOf{
    [](void* value, Json json, Reading& reading) { Codec<T>::Read(*static_cast<T*>(value), json, reading); },
    [](const void* value, JsonWriter& writer) { Codec<T>::Write(*static_cast<const T*>(value), writer); },
    [](void* value, const void* from) { *static_cast<T*>(value) = *static_cast<const T*>(from); },
    [](void* value) { Codec<T>::Relink(*static_cast<T*>(value)); },
    std::is_base_of_v<EventBase, T>,
};

// On all our platforms a pointer to a data member is its offset; so a class of 300 fields costs no 300 functions.
template <class T, class Value, class Base>
void Fields::Add(std::string_view memberName, Value Base::*member) {
    Add(memberName, valueTypeOf<Value>, std::bit_cast<ptrdiff_t>(static_cast<Value T::*>(member)));
}

// A record, or a list of them, as JSON without blanks.
template <class T>
std::string ToJson(const T& value) {
    JsonWriter writer;
    Codec<T>::Write(value, writer);
    return writer.Take();
}

// Reads a stored text into a value; false, with a warning that names `source`, when it is no JSON object or list.
// A record takes a bare list as its field "array", and a list takes the field "array" of an object.
bool ReadStoredJson(void* value, const ValueType& type, bool isList, std::string_view text, std::string_view source);

template <class T>
std::optional<T> FromJson(std::string_view text, std::string_view source = "JSON") {
    T value{};
    constexpr bool isList = requires { Codec<T>::IsList; };
    return ReadStoredJson(&value, valueTypeOf<T>, isList, text, source) ? std::optional(std::move(value)) : std::nullopt;
}

#pragma once

#include <memory>
#include <string>

#include "engine/data/log.h"
#include "engine/data/maybe.h"
#include "engine/data/reflection.h"
#include "engine/time/time.h"

// The one registry of what is loaded by name: sprites, samples, clips, templates.
namespace Assets {
using Loader = std::shared_ptr<void> (*)(std::string_view name);

std::shared_ptr<void> Find(Loader kind, std::string_view name);  // loads it when it isn't held
void DropUnused();                                               // lets go of all that no Asset refers to any more
}  // namespace Assets

// A counted reference to an asset; in data its name, or null. A kind of asset has
//     static std::shared_ptr<T> Load(std::string_view name);  // none where there is no such thing
template <class T>
class Asset {
public:
    Asset() = default;
    Asset(std::nullptr_t) {}
    Asset(std::shared_ptr<T> madeAtRunTime) : m_Shared(std::move(madeAtRunTime)) {}

    // None where it is missing: Find says nothing about that, Load writes a warning.
    static Asset Find(std::string_view name) { return std::static_pointer_cast<T>(Assets::Find(&LoadAnew, name)); }
    static Asset Load(std::string_view name) {
        Asset asset = Find(name);
        if (!asset) Log::Warning("missing asset \"", name, "\"");
        return asset;
    }

    T* Get() const { return m_Shared.get(); }
    T* operator->() const { return NotNone(Get()); }
    T& operator*() const { return *NotNone(Get()); }
    explicit operator bool() const { return Get(); }
    bool operator==(const Asset&) const = default;

    void ReadFrom(Json json, Reading& reading) {
        *this = json.IsNull() ? Asset() : Find(json.Text());
        if (!m_Shared && !json.IsNull()) reading.Wrong(Join("unknown asset ", json.Serialized()));
    }

private:
    static std::shared_ptr<void> LoadAnew(std::string_view name) { return T::Load(name); }

    std::shared_ptr<T> m_Shared;
};

// A load for callers that wait: done from the next frame on, and holds its result until it is released.
template <class T>
class AssetLoad {
public:
    AssetLoad() = default;
    explicit AssetLoad(std::string_view name) : m_Asset(Asset<T>::Load(name)), m_Frame(Time::FrameCount()) {}

    bool IsDone() const { return Time::FrameCount() > m_Frame; }
    Asset<T> Result() const { return IsDone() ? m_Asset : nullptr; }
    void Release() { m_Asset = nullptr; }

private:
    Asset<T> m_Asset;
    int64_t m_Frame = -1;
};

#pragma once

#include <string>
#include <string_view>

class Store;

// A place in one of the backend's two trees. One without a store is none.
struct DatabaseReference {
    Store* store = nullptr;
    std::string path;

    explicit operator bool() const { return store; }
    DatabaseReference Child(std::string_view childPath) const { return {store, path + "/" + std::string(childPath)}; }
};

/*
 * Gives tests people who use a backend as the game does, but one call at a time. A Person owns a
 * Backend on a line of its own and turns each call with a Reply into a function that returns the
 * Answer, running frames meanwhile. BackendTest holds the server and the people, and hands them
 * out by reference.
 */
#pragma once

#include "tests/driver/engine_test.h"
#include "tests/driver/test_backend.h"

// Somebody on a device of their own, who waits for each answer.
class Person {
public:
    Backend backend;

    Person(Player& player, std::unique_ptr<BackendLine> line) : backend(std::move(line)), m_Player(player) {}

    // Throws when nobody is signed in.
    std::string Id() const { return backend.User().value().userId; }

    // Makes a call, and runs frames until its reply.
    Answer Ask(const std::function<void(Reply)>& call);
    template <class Of, class... Parameters>
    Answer Ask(Of& of, void (Of::*call)(Parameters...), const auto&... arguments) {
        // The arguments are held by reference, which is enough as the call is made before Ask
        // returns. The method has to take its Reply last.
        return Ask([&](Reply reply) { (of.*call)(arguments..., std::move(reply)); });
    }

    Answer Read(std::string_view path) { return Ask(backend.Default(), &Store::Read, path); }
    // Gives "(none)" for a missing value too, so it can be told from an empty text.
    std::string Text(std::string_view path) { return Read(path).value.Root().AsText().value_or("(none)"); }
    Outcome Set(std::string_view path, const StoreValue& value) {
        return Ask(backend.Default(), &Store::Set, path, value).outcome;
    }
    Outcome Update(std::string_view path, const StoreChanges& changes) {
        return Ask(backend.Default(), &Store::Update, path, changes).outcome;
    }
    Outcome Remove(std::string_view path) { return Ask(backend.Default(), &Store::Remove, path).outcome; }
    Answer Add(std::string_view path, int amount) { return Ask(backend.Default(), &Store::Add, path, amount); }
    Answer Call(std::string_view function, const StoreChanges& arguments) {
        return Ask(backend, &Backend::Call, function, arguments);
    }
    Answer SignIn(std::string_view address, std::string_view password) {
        return Ask(backend, &Backend::SignInWithEmail, address, password);
    }

private:
    Player& m_Player;
};

// Runs against the embedded backend, the server on SQLite and the server on PostgreSQL.
class BackendTest : public EngineTest, public testing::WithParamInterface<EBackendKind> {
protected:
    static constexpr std::string_view Password = "open sesame";

    BackendTest();

    Person& Nobody(std::string device = "");  // not signed in
    Person& Anonymous(std::string device = "");
    Person& SignedIn(std::string_view name, std::string device = "");  // as name@example.org, which is made
    Person& Administrator();

    static StoreChanges SongBy(const std::string& userId, const std::string& name);
    static StoreChanges GroupOf(const std::string& userId, const std::string& name, const std::string& code);

    TestBackend server;

private:
    // A deque, as references to earlier people must stay valid when more are added. It stands
    // after the server, so the people and their lines go first.
    std::deque<Person> m_People;
};

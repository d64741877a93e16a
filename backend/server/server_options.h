#pragma once

#include "backend/server/http_server.h"
#include "backend/server/provider_check.h"

// What the command line of ./serve says.
struct ServerOptions {
    std::vector<std::string> command;  // none: serve
    std::string database, europeDatabase, dataFolder, publicAddress;
    ListenSettings http;
    ProviderSettings providers;
    BackendSettings core;

    // None where they ask for help; what it refuses it names in a std::invalid_argument.
    static std::optional<ServerOptions> Parse(const std::vector<std::string>& arguments);
    static std::string_view Usage();

    BackendSettings CoreFor(const std::string& listeningAddress) const;  // makes the data folder
    std::string SqliteFile() const { return dataFolder + "/backend.sqlite"; }
    std::string DatabaseInWords() const;  // without the password that its address may hold
};

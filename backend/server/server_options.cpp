/*
 * Turns the words of the command line into ServerOptions, and those into the settings from which a
 * BackendCore is made. Parse walks the words once, and the helpers write each value straight into
 * the matching field, answering whether it is acceptable; a refusal becomes a
 * std::invalid_argument. CoreFor is called later, when the listening address is known, and adds
 * what depends on it along with the functions that open storage and check providers. An empty
 * database means SQLite throughout.
 */
#include "backend/server/server_options.h"

#include <filesystem>

#include "backend/core/value.h"
#include "backend/storage/storage.h"

using namespace BackendParts;

namespace {
// Most bounds each limit that can be set by name. On SQLite, Parse cuts the threads to four,
// whatever was asked for.
constexpr int64_t Most = 1'000'000'000, ThreadsOnSqlite = 4;

// Printed as it stands. The defaults in it are typed by hand, such as port 8080 and 16 threads
// from ListenSettings, so a change there needs one here; so does a new option or limit.
constexpr std::string_view UsageText = R"(usage: ./serve [COMMAND] [OPTION VALUE]...
Without a command it serves. docs/school.md leads through it all.
  administrator ADDRESS NAME   gives an account the role; the log calls it NAME
  player ADDRESS               takes the role away
  password ADDRESS             sets the password that is typed next; a pupil is NAME@pupils.invalid
  seed                         fills or updates the database, as every start does
  addresses                    writes the addresses that adults have given
  move                         takes everything from the SQLite file to the --database; end the server before
Options:
  --data FOLDER                for the SQLite file and the files; ~/.local/share/Tavelo Server
  --database postgresql://…    in place of SQLite; a password belongs in ~/.pgpass
  --europe-database postgresql://…   for Europe's players, where they are kept apart
  --files FOLDER               pictures that players share; all processes of one database need the same
  --port 8080                  0 takes any that is free
  --listen 127.0.0.1           only this machine, unless told otherwise
  --address https://…          under which players reach it, for links and files
  --proxy IP                   a proxy on another machine, whose headers are believed
  --country-header x-country   in which the proxy tells a player's country
  --site https://…             short links may lead there; may be repeated
  --google ID, --apple ID, --facebook ID   client ids; Facebook's secret is read from FACEBOOK_APP_SECRET
  --remove-unliked-songs yes   after three days
  --limit NAME=COUNT           may be repeated
      of an account            wrongPasswords=10 in 15 minutes, wrongCodes=20 an hour; a day newSongs=20, newNames=10,
                               screenshots=20, errorReports=10 and megabytesStored=64; in all songsOfAuthor=50, and
                               megabytesOfGroups=64 for a teacher
      of a network address     signIns=300 (refused ones) and newAccounts=1000 in 10 minutes, wrongCodesOfAddress=200 an
                               hour; a day megabytesOfSongs=4 (published ones), newNamesOfAddress=500,
                               screenshotsOfAddress=200 and megabytesStoredOfAddress=2000
      of all                   megabytesOfFiles=10000
  --threads 16                 each holds a connection to PostgreSQL)";

// An unset variable counts as an empty one; a std::string must not be made from a null pointer.
std::string Environment(const char* name) { return std::getenv(name) ? std::getenv(name) : ""; }

template <class Number>
bool TakeNumber(Number& number, std::string_view text, int64_t lowest, int64_t highest) {
    // Text that is no whole number becomes -1, which lies below each lowest value that the callers
    // pass (0 or 1).
    const int64_t given = Values::Whole(text).value_or(-1);
    // Stored before the range is checked, so a port of 70000 leaves 4464 here. That does no harm
    // because the false result makes Parse throw, and the options are dropped.
    number = static_cast<Number>(given);
    return given >= lowest && given <= highest;
}

// Takes NAME=COUNT. The map points into the caller's limits, so a match is written in place; where
// a limit also has a time span, only its count can be changed.
bool TakeLimit(BackendLimits& limits, const std::string& text) {
    const std::map<std::string, int64_t*> named{{"wrongPasswords", &limits.wrongPasswords.count},
                                                {"wrongCodes", &limits.wrongCodes.count},
                                                {"newSongs", &limits.newSongs.count},
                                                {"screenshots", &limits.screenshots.count},
                                                {"errorReports", &limits.errorReports.count},
                                                {"newNames", &limits.newNames.count},
                                                {"megabytesStored", &limits.megabytesStored.count},
                                                {"songsOfAuthor", &limits.songsOfAuthor},
                                                {"megabytesOfGroups", &limits.megabytesOfGroups},
                                                {"signIns", &limits.signIns.count},
                                                {"newAccounts", &limits.newAccounts.count},
                                                {"wrongCodesOfAddress", &limits.wrongCodesOfAddress.count},
                                                {"screenshotsOfAddress", &limits.screenshotsOfAddress.count},
                                                {"newNamesOfAddress", &limits.newNamesOfAddress.count},
                                                {"megabytesOfSongs", &limits.megabytesOfSongs.count},
                                                {"megabytesStoredOfAddress", &limits.megabytesStoredOfAddress.count},
                                                {"megabytesOfFiles", &limits.megabytesOfFiles}};
    // "newSongs=20" splits into "newSongs" and "20". Without a sign, find gives npos, and npos + 1
    // wraps to 0: name and number are then both the whole text, and a limit's name is no number,
    // so it is refused.
    const size_t sign = text.find('=');
    const auto limit = named.find(text.substr(0, sign));
    // Zero is a permitted count.
    return limit != named.end() && TakeNumber(*limit->second, text.substr(sign + 1), 0, Most);
}

// False means that the option exists but its value won't do; an unknown option throws instead, so
// that Parse can word the two differently.
bool TakeOption(ServerOptions& options, const std::string& name, const std::string& value) {
    const std::map<std::string, std::string*> texts{{"--data", &options.dataFolder},
                                                    {"--database", &options.database},
                                                    {"--europe-database", &options.europeDatabase},
                                                    {"--files", &options.core.filesFolder},
                                                    {"--listen", &options.http.listenAddress},
                                                    {"--address", &options.publicAddress},
                                                    {"--proxy", &options.http.proxyAddress},
                                                    {"--country-header", &options.http.countryHeader},
                                                    {"--google", &options.providers.googleClientId},
                                                    {"--apple", &options.providers.appleClientId},
                                                    {"--facebook", &options.providers.facebookAppId}};
    // Assigns and then tests what was assigned, so an empty value is refused. If an option is
    // repeated, the last one stands.
    if (texts.contains(name)) return !(*texts.at(name) = value).empty();
    // Adds to the list rather than replacing it, which is why this option can be repeated.
    if (name == "--site") return options.core.allowedSites.emplace_back(value).starts_with("https://");
    // The assignment stores true for "yes" and false for anything else; the second half then
    // accepts "no" and leaves other words refused.
    if (name == "--remove-unliked-songs") return (options.core.removesUnlikedSongs = value == "yes") || value == "no";
    if (name == "--port") return TakeNumber(options.http.port, value, 0, UINT16_MAX);
    if (name == "--threads") return TakeNumber(options.http.threads, value, 1, 1000);
    if (name == "--limit") return TakeLimit(options.core.limits, value);
    throw std::invalid_argument("there is no option " + name);
}
}  // namespace

std::optional<ServerOptions> ServerOptions::Parse(const std::vector<std::string>& arguments) {
    ServerOptions options{.dataFolder = Environment("HOME") + "/.local/share/Tavelo Server"};
    // Comes from the environment because arguments can be read in the list of processes.
    options.providers.facebookAppSecret = Environment("FACEBOOK_APP_SECRET");
    for (size_t index = 0; index < arguments.size(); ++index) {
        const std::string& word = arguments[index];
        // Words without dashes form the command wherever they stand, so options may come before,
        // between or after them.
        if (!word.starts_with("--")) {
            options.command.push_back(word);
        } else if (word == "--help") {
            // Ends the parsing at once, so mistakes further on aren't reported. Directly after
            // another option, "--help" is taken as that option's value.
            return {};
        } else if (const size_t sign = word.find('='); sign != std::string::npos) {  // what follows may hold a password
            throw std::invalid_argument(word.substr(0, sign) + " and its value must be two words");
        } else {
            // Steps over the value, so that it is never read as a word of its own, even if it
            // starts with dashes. A missing one becomes empty.
            const std::string value = ++index < arguments.size() ? arguments[index] : "";
            // The message quotes the value. The database options are refused only when empty, so
            // no password in their addresses can show up here.
            if (!TakeOption(options, word, value)) throw std::invalid_argument(word + " can't be \"" + value + '"');
        }
    }
    // Done after the loop, since --database may follow --threads. The default of 16 becomes 4,
    // while 2 stays 2.
    if (options.database.empty()) options.http.threads = std::min<int>(options.http.threads, ThreadsOnSqlite);
    return options;
}

std::string_view ServerOptions::Usage() { return UsageText; }

BackendSettings ServerOptions::CoreFor(const std::string& listeningAddress) const {
    // Works on a copy, so the options stay as parsed and this can be called again with another
    // address.
    BackendSettings settings = core;
    if (database.empty()) {
        // Does nothing where the folder exists. With PostgreSQL it isn't made here, although the
        // shared files still default to a place inside it.
        std::filesystem::create_directories(dataFolder);
        // Nothing is opened yet: the core gets a function that opens a connection whenever it is
        // called. It holds its own copy of the path, so it may outlive these options.
        settings.openStorage = [file = SqliteFile()] { return OpenSqlite(file, EDurability::SurvivesPowerCut); };
    } else {
        settings.openStorage = std::bind_front(OpenPostgres, database);
    }
    // Left as it was without a second address, which is how the core can tell that Europe's
    // players aren't kept apart.
    if (!europeDatabase.empty()) settings.openEuropeStorage = std::bind_front(OpenPostgres, europeDatabase);
    if (settings.filesFolder.empty()) settings.filesFolder = dataFolder + "/files";

    // The public address wins, because behind a proxy players can't reach the one listened on.
    // Commands pass an empty one, since they serve nothing.
    std::string address = publicAddress.empty() ? listeningAddress : publicAddress;
    // Removes all slashes at the end, so "host//" gives "host/f/" below. If nothing else is left,
    // npos + 1 is 0 and the whole text is erased.
    address.erase(address.find_last_not_of('/') + 1);
    settings.fileAddress = address + "/f/";
    settings.linkAddress = address + "/l/";
    // A ProviderCheck holds a mutex and can't be copied. The shared pointer lets copies of these
    // settings use the same one, and with it one cache of keys.
    settings.checkProvider = std::bind_front(&ProviderCheck::Check, std::make_shared<ProviderCheck>(providers));
    return settings;
}

// Chooses by the same test as CoreFor, so what is shown is the database that gets opened.
std::string ServerOptions::DatabaseInWords() const { return database.empty() ? SqliteFile() : PostgresInWords(database); }

/*
 * Runs the backend as a program: it parses the command line, then either serves until a signal
 * comes or carries out one command and ends. Both ways build a BackendCore from the same
 * ServerOptions, except "move", which hands the databases straight to MoveToPostgres. Errors
 * travel as exceptions up to main, which turns them into a message and an exit status.
 */
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <termios.h>
#include <unistd.h>

#include <iostream>

#include "backend/server/database_move.h"
#include "backend/server/server_options.h"

namespace {
// The exit status for a command line that was refused; a failure while working gives EXIT_FAILURE
// instead.
constexpr int WrongUsage = 2;
constexpr timespec BetweenTidyings{.tv_sec = 10 * 60};

void Log(const std::string& line) {
    const std::time_t now = std::time(nullptr);
    std::tm parts;
    char time[32];
    std::strftime(time, sizeof time, "%FT%TZ", gmtime_r(&now, &parts));
    std::fprintf(stderr, "%s %s\n", time, line.c_str());
}

// From the standard input, so that it stands in no list of processes and no shell's history.
std::string AskForPassword() {
    termios usual;
    const bool isTerminal = tcgetattr(STDIN_FILENO, &usual) == 0;
    // Piped input has no echo to turn off, and its settings were never read. ECHONL still shows
    // the Enter, so that the next output starts on its own line.
    if (isTerminal) {
        std::cerr << "The new password: ";
        termios silent = usual;
        silent.c_lflag = (silent.c_lflag & ~ECHO) | ECHONL;
        tcsetattr(STDIN_FILENO, TCSANOW, &silent);
    }
    std::string password;
    std::getline(std::cin, password);
    if (isTerminal) tcsetattr(STDIN_FILENO, TCSANOW, &usual);
    return password;
}

void RunCommand(const ServerOptions& options) {
    const std::vector<std::string>& words = options.command;
    const auto is = [&](std::string_view command, size_t arguments) {
        return words[0] == command && words.size() == 1 + arguments;
    };
    // Made only once a command has matched, so that a mistyped one creates no data folder.
    const auto core = [&] { return BackendCore(options.CoreFor("")); };
    // An empty name is refused here because that is how "player" takes the role away.
    if (is("administrator", 2) && !words[2].empty()) {
        core().SetAdministrator(words[1], words[2]);
    } else if (is("player", 1)) {
        core().SetAdministrator(words[1], "");
    } else if (is("password", 1)) {
        core().SetPassword(words[1], AskForPassword());
    } else if (is("move", 0) && !options.database.empty()) {
        const int64_t rows = MoveToPostgres(options.SqliteFile(), options.database, options.europeDatabase);
        std::cerr << rows << " records are in PostgreSQL now. Serve from there: with the same options, without \"move\".\n";
    } else if (is("seed", 0)) {
        core();
    } else if (is("addresses", 0)) {
        std::cout << core().CollectedAddresses() << '\n';
    } else {
        throw std::invalid_argument("\"" + words[0] + "\" is no command, or wants other words after it");
    }
    // Goes to the error stream, so that the output of "addresses" can be redirected without it.
    std::cerr << "Done.\n";
}

void Serve(const ServerOptions& options) {
    sigset_t ending;  // blocked before any thread starts, so that only this one gets them
    sigemptyset(&ending);
    for (const int signal : {SIGINT, SIGTERM}) sigaddset(&ending, signal);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);
    if (rlimit sockets; getrlimit(RLIMIT_NOFILE, &sockets) == 0) {
        sockets.rlim_cur = sockets.rlim_max;
        setrlimit(RLIMIT_NOFILE, &sockets);
    }

    // The server comes first: with port 0 the number is known only once it listens, and the core
    // needs the address for its links.
    HttpServer server(options.http);
    const std::string address = "http://" + options.http.listenAddress + ":" + std::to_string(server.Port());
    BackendSettings settings = options.CoreFor(address);
    settings.log = Log;
    BackendCore core(std::move(settings));
    server.Start(core);
    std::cout << "Serving at " << address << " until Control-C ends it." << std::endl;
    // Gives -1 when ten minutes pass without a signal, which is the time to tidy up; SIGINT or
    // SIGTERM gives its positive number and ends the loop.
    while (sigtimedwait(&ending, nullptr, &BetweenTidyings) < 0) {
        try {
            core.TidyUp();
        } catch (const std::runtime_error& error) {
            Log(std::string("tidying up: ") + error.what());
        }
    }
    // The core was made after the server and so is destroyed before it; calls must have ended by
    // then.
    server.Stop();
    std::cout << "Ended." << std::endl;
}
}  // namespace

int main(int count, char** arguments) {
    umask(077);
    // Writing to a connection that the other side has closed then gives an error instead of ending
    // the process.
    signal(SIGPIPE, SIG_IGN);
    try {
        auto options = ServerOptions::Parse({arguments + 1, arguments + count});
        if (!options) {
            std::cout << ServerOptions::Usage() << '\n';
            return EXIT_SUCCESS;
        }
        options->core.contentFolders = {SOURCE_FOLDER "/content", SOURCE_FOLDER "/build/made"};
        std::cerr << "The database: " << options->DatabaseInWords() << '\n';  // another user has another one
        if (options->command.empty()) {
            Serve(*options);
        } else {
            RunCommand(*options);
        }
        return EXIT_SUCCESS;
    } catch (const std::invalid_argument& refused) {
        std::cerr << "That won't do: " << refused.what() << ". ./serve --help lists what will.\n";
        return WrongUsage;
    } catch (const std::runtime_error& error) {
        std::cerr << "That didn't work: " << error.what() << '\n';
        return EXIT_FAILURE;
    }
}

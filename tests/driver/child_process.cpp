/*
 * Starts programs for the tests, keeps their output in a file and ends them again. A set-up
 * command is waited for until it exits, while a server counts as started once a certain line
 * stands in its output file. TestPostgres copies a ready-made empty cluster and runs a server on
 * it; ServerProcess runs the real server and reads its address from the output.
 */
#include "tests/driver/child_process.h"

#include <fcntl.h>
#include <grp.h>
#include <pwd.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "backend/core/codes.h"
#include "backend/core/content_files.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace {
const std::string PostgresPrograms = "/usr/lib/postgresql/15/bin/", PostgresUser = "postgres";

// Null means that the program runs as the current user: the tests aren't root, no name is given,
// or the name is unknown. PostgreSQL refuses to run as root, hence the switch.
const passwd* UserWhereRoot(const std::string& name) {
    return geteuid() == 0 && !name.empty() ? getpwnam(name.c_str()) : nullptr;
}

// The program has to be the first word, since ChildProcess executes that one. Port 0 lets the
// system pick a free port. The random log name keeps servers on the same data folder from
// truncating each other's output.
ChildProcess::Start ServerStart(const std::string& dataFolder, std::vector<std::string> options) {
    options.insert(options.begin(), {ServerProcess::Program(), "--data", dataFolder, "--port", "0"});
    return {options, dataFolder + "/" + Codes::Random(8) + ".log"};
}

// As PostgreSQL's own user, to whom the folder is given.
void RunForPostgres(const TemporaryFolder& folder, std::vector<std::string> command) {
    const passwd* user = UserWhereRoot(PostgresUser);
    if (user && chown(folder.Path().c_str(), user->pw_uid, user->pw_gid)) throw std::runtime_error("no folder for PostgreSQL");
    ChildProcess setUp({.command = std::move(command), .outputFile = folder.Path() + "/log", .user = PostgresUser});
    if (setUp.End(0) != 0) throw std::runtime_error("PostgreSQL could not be set up: " + setUp.Output());
}

// Making one takes seconds, so a process makes one and each test gets a copy.
struct EmptyCluster {
    EmptyCluster() {
        RunForPostgres(folder, {PostgresPrograms + "initdb", "--no-sync", "--auth=trust", "--username=tests", "--encoding=UTF8",
                                "--locale=C", folder.Path() + "/data"});
    }

    TemporaryFolder folder;
};
}  // namespace

// mkdtemp replaces the X's within the string itself, so m_Path then holds the real name.
TemporaryFolder::TemporaryFolder() : m_Path(fs::temp_directory_path() / "tavelo-backend-XXXXXX") {
    if (!mkdtemp(m_Path.data())) throw std::runtime_error("no temporary folder");
}

TemporaryFolder::~TemporaryFolder() {
    // With an error code remove_all reports failures there instead of throwing them, which a
    // destructor must not do.
    std::error_code ignored;
    fs::remove_all(m_Path, ignored);
}

ChildProcess::ChildProcess(const Start& start) : m_EndSignal(start.endSignal), m_OutputFile(start.outputFile) {
    // The words point into the strings of start, and execv needs the null at the end. All this is
    // prepared before the fork, because an allocation in the child could hang on a lock that
    // another thread held at that moment.
    std::vector<char*> words;
    for (const std::string& word : start.command) words.push_back(const_cast<char*>(word.c_str()));
    words.push_back(nullptr);
    const passwd* user = UserWhereRoot(start.user);
    // Truncating matters for TestPostgres, whose restarts share one log: an old "ready" line would
    // end the wait too early. O_CLOEXEC closes this descriptor in the new program, while the
    // copies made by dup2 stay open.
    const int output = open(m_OutputFile.c_str(), O_CREAT | O_TRUNC | O_WRONLY | O_CLOEXEC, 0600);
    m_Id = fork();
    if (m_Id == 0) {
        dup2(output, STDOUT_FILENO);
        dup2(output, STDERR_FILENO);
        // The user comes last of the ids, since after setuid the process may no longer change its
        // groups. The current folder may be closed to the new user, so the child moves to the root
        // folder.
        if (user && (setgroups(0, nullptr) || setgid(user->pw_gid) || setuid(user->pw_uid) || chdir("/"))) _exit(EXIT_FAILURE);
        // Has to follow setuid, because a change of user clears this setting.
        prctl(PR_SET_PDEATHSIG, m_EndSignal);
        execv(words[0], words.data());
        // Reached only where execv failed. _exit skips the exit handlers and the buffered output
        // that the child has copied from the test.
        _exit(EXIT_FAILURE);
    }
    close(output);
    if (m_Id < 0) throw std::runtime_error("no process");
}

// The id is set to 0 as the process is waited for, so a second call, such as the destructor's
// after an explicit End, returns -1 and signals nothing. Without that check kill(0) would reach
// the whole process group.
int ChildProcess::End(int signal) {
    if (m_Id <= 0) return -1;
    int status = 0;
    kill(m_Id, signal);
    waitpid(std::exchange(m_Id, 0), &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

std::string ChildProcess::Output() const { return ContentFiles::Read({"/"}, m_OutputFile).value_or(""); }

std::string ChildProcess::WaitForOutput(std::string_view words) const {
    // The line must be complete: until its line break is there, the search goes on. Where the
    // words are missing, start is npos and so is end. After "Serving at abc def" and a line break,
    // the words "Serving at " give "abc def".
    for (auto waited = 0ms; waited < 60s; waited += 10ms) {
        const std::string output = Output();
        const size_t start = output.find(words), end = output.find('\n', start);
        if (end != output.npos) return output.substr(start + words.size(), end - start - words.size());
        std::this_thread::sleep_for(10ms);
    }
    throw std::runtime_error("a program did not start: " + Output());
}

TestPostgres::TestPostgres(bool waitsForDisk) : m_WaitsForDisk(waitsForDisk) {
    // Made at the first use and kept until the process ends, when its folder goes too.
    static const EmptyCluster empty;
    RunForPostgres(m_Folder, {"/bin/cp", "-a", empty.folder.Path() + "/data", m_Folder.Path()});
    Start();
}

std::string TestPostgres::Address() const { return "postgresql:///postgres?user=tests&host=" + m_Folder.Path(); }

void TestPostgres::Restart() {
    // SIGINT makes PostgreSQL shut down in an orderly way without waiting for its clients. End
    // returns only after the exit, so the new server finds the data folder free.
    m_Process->End(SIGINT);
    Start();
}

void TestPostgres::Start() {
    m_Process = std::make_unique<ChildProcess>(
        ChildProcess::Start{.command = {PostgresPrograms + "postgres", "-D", m_Folder.Path() + "/data", "-k", m_Folder.Path(),
                                        "--listen_addresses=", m_WaitsForDisk ? "--fsync=on" : "--fsync=off"},
                            .outputFile = m_Folder.Path() + "/log",
                            .user = PostgresUser,
                            .endSignal = SIGQUIT});
    m_Process->WaitForOutput("ready to accept connections");
}

ServerProcess::ServerProcess(const std::string& dataFolder, std::vector<std::string> options)
    : ChildProcess(ServerStart(dataFolder, std::move(options))) {
    const std::string line = WaitForOutput("Serving at ");
    m_Address = line.substr(0, line.find(' '));
}

// Looked for beside the test's own executable, so the current folder doesn't matter.
std::string ServerProcess::Program() { return fs::read_symlink("/proc/self/exe").parent_path() / "tavelo_server"; }

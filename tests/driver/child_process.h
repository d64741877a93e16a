#pragma once

#include <csignal>
#include <memory>
#include <string>
#include <vector>

// A folder that goes with this object.
class TemporaryFolder {
public:
    TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder();

    const std::string& Path() const { return m_Path; }

private:
    std::string m_Path;
};

// A program that a test has started. It ends with this object, and with the test's process, however that ends.
class ChildProcess {
public:
    struct Start {
        std::vector<std::string> command;
        std::string outputFile;
        std::string user;  // where the tests run as root
        int endSignal = SIGTERM;
    };

    explicit ChildProcess(const Start& start);
    ChildProcess(const ChildProcess&) = delete;
    ~ChildProcess() { End(m_EndSignal); }

    int Id() const { return m_Id; }
    int End(int signal);  // 0 only waits; gives the exit status, or -1 where it was killed
    std::string Output() const;
    std::string WaitForOutput(std::string_view words) const;  // the rest of that line; throws where it doesn't come

private:
    int m_Id = 0, m_EndSignal;
    std::string m_OutputFile;
};

// A PostgreSQL of its own, on a socket in a temporary folder.
class TestPostgres {
public:
    explicit TestPostgres(bool waitsForDisk = false);

    std::string Address() const;
    void Restart();

private:
    void Start();

    TemporaryFolder m_Folder;
    bool m_WaitsForDisk;
    std::unique_ptr<ChildProcess> m_Process;
};

// The real server, as ./serve starts it, on a free port unless the options name one.
class ServerProcess : public ChildProcess {
public:
    ServerProcess(const std::string& dataFolder, std::vector<std::string> options);

    static std::string Program();
    const std::string& Address() const { return m_Address; }

private:
    std::string m_Address;
};

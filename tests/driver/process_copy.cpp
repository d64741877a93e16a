/*
 * Runs code in forked copies of the process. InProcessCopy takes one answer through a pipe, where
 * the end of the stream is the end of the text; LivingCopy keeps a socket pair open and exchanges
 * messages with their length in front. Threads::PrepareForCopy comes before each fork. A
 * std::exception thrown while answering travels back as text and is thrown again here as
 * std::runtime_error.
 */
#include "tests/driver/process_copy.h"

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <optional>
#include <stdexcept>

#include "engine/data/prepared.h"

namespace {
void WriteAll(int end, std::string_view text) {
    while (!text.empty()) {
        // write may take only a part, so the rest is offered again; an error ends it silently.
        const ssize_t written = write(end, text.data(), text.size());
        if (written <= 0) return;
        text.remove_prefix(static_cast<size_t>(written));
    }
}

std::string ReadAll(int end) {
    std::string text;
    std::array<char, 4096> part;
    for (ssize_t size = 0; (size = read(end, part.data(), part.size())) > 0;) text.append(part.data(), static_cast<size_t>(size));
    return text;
}

// Between two living processes a message has its length in front.
void SendMessage(int line, const std::string& text) {
    const uint64_t size = text.size();
    WriteAll(line, {reinterpret_cast<const char*>(&size), sizeof size});
    WriteAll(line, text);
}

// None once the other side has ended.
std::optional<std::string> ReadMessage(int line) {
    uint64_t size = 0;
    if (recv(line, &size, sizeof size, MSG_WAITALL) != sizeof size) return {};
    std::string text(size, '\0');
    if (size > 0 && recv(line, text.data(), size, MSG_WAITALL) != ssize_t(size)) return {};
    return text;
}

constexpr char Answered = '+', Thrown = '-';

void AnswerAll(int line, const std::function<LivingCopy::Answers()>& begin) {
    const LivingCopy::Answers answers = begin();
    while (const auto question = ReadMessage(line)) {
        try {
            // An answer "ok" goes out as "+ok", an error "bad" as "-bad", so even an empty answer
            // has one character for Ask to look at.
            SendMessage(line, Answered + answers(*question));
        } catch (const std::exception& error) {
            SendMessage(line, Thrown + std::string(error.what()));
        }
    }
}
}  // namespace

std::string InProcessCopy(const std::function<std::string()>& run) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    Threads::PrepareForCopy();
    const pid_t copy = fork();
    if (copy < 0) throw std::runtime_error("the process can't be copied");
    if (copy == 0) {
        close(ends[0]);
        int status = 0;
        try {
            WriteAll(ends[1], run());
        } catch (const std::exception& error) {
            WriteAll(ends[1], error.what());
            status = 1;
        }
        _exit(status);  // without the destructors: the temporary folders belong to the original
    }
    // The pipe ends for the reader only when no process holds its writing end, so this one has to
    // be closed before ReadAll.
    close(ends[1]);
    const std::string answer = ReadAll(ends[0]);
    close(ends[0]);
    int status = 0;
    // Only after reading: a copy with an answer longer than the pipe holds would wait for a reader
    // while this waited for it to end.
    waitpid(copy, &status, 0);
    if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) throw std::runtime_error(answer.empty() ? "it crashed" : answer);
    return answer;
}

LivingCopy::LivingCopy(const std::function<Answers()>& begin) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) throw std::runtime_error("no line to a copy");
    Threads::PrepareForCopy();
    m_Id = fork();
    if (m_Id < 0) throw std::runtime_error("the process can't be copied");
    if (m_Id == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        close(ends[0]);
        AnswerAll(ends[1], begin);
        _exit(0);
    }
    close(ends[1]);
    m_Line = ends[0];
}

LivingCopy::~LivingCopy() {
    // Ends ReadMessage in the copy, whose loop then leaves through _exit; waitpid would wait
    // forever if it came first.
    shutdown(m_Line, SHUT_RDWR);  // a later copy may hold this end, too
    close(m_Line);
    waitpid(m_Id, nullptr, 0);
}

std::string LivingCopy::Ask(std::string_view question) {
    SendMessage(m_Line, std::string(question));
    const auto answer = ReadMessage(m_Line);
    if (!answer) throw std::runtime_error("it crashed");
    if (answer->front() == Thrown) throw std::runtime_error(answer->substr(1));
    return answer->substr(1);
}

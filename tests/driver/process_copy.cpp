#include "tests/driver/process_copy.h"

#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <stdexcept>

#include "engine/data/prepared.h"

namespace {
void WriteAll(int end, std::string_view text) {
    while (!text.empty()) {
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
    close(ends[1]);
    const std::string answer = ReadAll(ends[0]);
    close(ends[0]);
    int status = 0;
    waitpid(copy, &status, 0);
    if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) throw std::runtime_error(answer.empty() ? "it crashed" : answer);
    return answer;
}
